// The work behind the tills, which uses the same lots.

#include "Bench/under-fire/Fuse.h"
#include "Bench/under-fire/Goods.h"
#include "Bench/under-fire/Workstation.h"
#include "Library/Controls/DVObjectControls.h"
#include "Platform/files/Files.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/values/CodePages.h"
#include "Src/deliveries/editor/DeliveryEditDlg.h"
#include "Src/deliveries/receipt/DeliveryFinishDlg.h"
#include "Src/deliveries/receipt/GoodsReceipt.h"
#include "Src/nzok-lists/files/ApplyFundList.h"
#include "Src/orders/services/SentServiceOrders.h"
#include "Src/orders/services/ServiceChannel.h"
#include "Src/report-catalogue/ReportCatalogue.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/reports/Reports.h"
#include "Src/stock/issues/Izpisvane.h"
#include "Tests/Folders.h"

// Each delivery is opened from the recovery file, as if a timer had saved what was typed. The clerk may be
// killed between confirming the delivery and the window that follows.
void ReceiveDeliveries(const TOrders& Orders)
{
    TFuse Fuse(1, Orders.IsDoomed);
    int Current = Orders.Last;
    AnswerWindows([&](TForm& Window, const QString& Text) {
        if (Text.contains("незавършена доставка")) {
            Window.CloseWith(mrYes);
        } else if (Text.contains("преди прекъсването")) {
            Tell("notes", "the file of a stored delivery was dropped");
            Window.CloseWith(mrOk);
        } else if (qobject_cast<TDeliveryEditDlgForm*>(&Window)) {
            Fuse.Enter(0);
            ActIn(Window, "acFinish");
        } else if (qobject_cast<TDeliveryFinishDlgForm*>(&Window)) {
            Fuse.Leave();
            Tell("stored", Current);
            ActIn(Window, "acOK");
        } else if (Window.windowTitle() == "Избор на документ") {
            Window.CloseWith(mrCancel); // nothing was to be resumed, so he cancels the choice of a number
        } else {
            return false;
        }
        return true;
    });
    ReceiveGoods(dkFreeSale);
    UntilClosingTime(Orders, [&](int Number) {
        Current = Number;
        TDelivery Typed;
        FillDelivery(Typed, Number);
        Typed.WriteRecoverFile(DeliveryRecoverFile(dkFreeSale), Typed.Items);
        ReceiveGoods(dkFreeSale);
    });
}

// Writes off the rest of the oldest lot, from which the tills are selling, or a pack of it.
void WriteGoodsOff(const TOrders& Orders)
{
    UntilClosingTime(Orders, [](int) {
        TIzpisvane WriteOff(ikWriteOff, false);
        WriteOff.PrepareNew("Повредена опаковка");
        TIzpisvaneArticle& Article = WriteOff.ArticleFor(ArticleOf(AtRandom(Token + 1, GoodsCount - 1)));
        Article.Items = {WriteOff.OfferedLots(Article).at(0)};
        Article.Items[0].GivenQuantity = std::min(Article.Items[0].QuantityLeft, Article.PackFactor());
        try {
            WriteOff.Save();
        } catch (const EUnableToDecreaseQLeftException&) {
            Tell("notes", "a till was quicker than a write-off");
        }
    });
}

// Every second report is about the stock of a past day, and must not change by today's work.
void RunReports(const TOrders& Orders)
{
    const QStringList OfToday{"Оборотна ведомост", "Реализация за период от време - По дни",
                              "Стокова наличност по стоки", "Реализация за период от време - По позиции"};
    const QString File = Orders.Folder + "/report.txt";
    const QDateTime Past = N18Date().addDays(-2).startOfDay();
    bool IsOfPast = false;
    InstallReports();
    RegisterReportCatalogue();
    TReportController Controller(nullptr);
    Controller.LoadReports();
    AnswerFileDialog = [&](const QString&, const QString&) { return QStringList{File}; };
    AnswerWindows([&](TForm& Window, const QString& Text) {
        if (Text.contains("ЗАДНА ДАТА")) {
            Window.CloseWith(mrYes);
            return true;
        }
        if (!Window.findChild<TAction*>("acConfirm"))
            return false;
        for (QWidget* Control : Window.findChildren<QWidget*>())
            if (auto* Date = dynamic_cast<TDVObjectDateTimePicker*>(Control); Date && IsOfPast)
                Date->SetValue(Past);
        ActIn(Window, "acConfirm");
        return true;
    });
    UntilClosingTime(Orders, [&](int Number) {
        IsOfPast = Number % 2 == 0;
        const QString Name = IsOfPast ? "Стокова наличност" : OfToday[Number / 2 % OfToday.size()];
        Controller.RunReport(Controller.IndexOfReportName(Name), "ReportTextFile", {}, false);
        if (const QString Text = FromWin1251(ReadFile(File)); IsOfPast)
            Check(!Text.contains(GoodsPrefix), "A past day's stock has goods that came today");
    });
}

// Each order has as many packs as its number. Where the clerk or the server was killed before the supplier's
// number was stored, the window offers that order first, and it is sent again.
void SendOrders(const TOrders& Orders)
{
    TFuse Fuse(1, Orders.IsDoomed);
    AnswerWindows([](TForm& Window, const QString& Text) {
        if (!Text.contains("не се удвоява"))
            return false;
        Tell("notes", "an order was sent again under its number");
        Window.CloseWith(mrYes);
        return true;
    });
    TWSOrderSettings Settings;
    Settings.LoadForSupplier(OrdersSupplier);
    Settings.SetServerURL1(QString("http://127.0.0.1:%1/orders").arg(Orders.Supplier));
    Settings.SetUserName("apteka");
    Settings.SetPwd("парола");
    Settings.SetCustomerCode("4711");
    Settings.Save();
    TServiceChannel Supplier(OrdersSupplier);
    const auto Send = [&](int StoredID, int Packs) {
        TInternetOrder Order;
        Order.SupplierID = OrdersSupplier;
        Order.StoredID = StoredID;
        Order.UnderWay = StoredID > 0 ? QString::number(StoredID) : QString();
        TOrderLine& Line = Order.Lines().Add();
        Line.Offer.Code = OrderedCode;
        Line.Ordered = Packs;
        Supplier.Send(Order);
    };
    UntilClosingTime(Orders, [&](int Number) {
        while (const int Unconfirmed = FindUnconfirmed(OrdersSupplier))
            Send(Unconfirmed, ReadServiceOrder(Unconfirmed).front().Quantity);
        Fuse.Enter(0);
        Send(0, Number);
        Fuse.Leave();
    });
}

// Takes over the sample's list of medicines again and again, each time a day newer. The price of what the
// tills sell changes between two values.
void ApplyFundLists(const TOrders& Orders)
{
    TFuse Fuse(1, Orders.IsDoomed);
    const QString Sample = QString::fromUtf8(ReadFile(SourcePath("Database/sample/fund-lists/DrugsNew.ndu")))
                               .replace("\n", "\r\n");
    const QString Price = "|5.18|0|0|6.90|1.72|";
    Check(Sample.contains(Price), "The sample's list has another price");
    UntilClosingTime(Orders, [&](int Number) {
        const QString File =
            Orders.Folder + "/DrugsNew-" + DayBeforeLists.addDays(Number).toString("dd-MM-yyyy") + ".ndu";
        const QString NewPrice = QString("|5.18|0|0|%1|1.90|").arg(PriceInList(Number).ToDouble(), 0, 'f', 2);
        WriteFile(File,
                  [&](QIODevice& To) { WriteAll(To, ToWin1251(QString(Sample).replace(Price, NewPrice))); });
        Fuse.Enter(0);
        ApplyFundList(ukDrugs, File);
        Fuse.Leave();
        QFile::remove(File);
    });
}
