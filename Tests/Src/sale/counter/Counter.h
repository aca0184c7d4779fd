#pragma once

#include "Library/messages/BusyForm.h"
#include "Src/core/N18Mode.h"
#include "Src/counter/closing/Placard.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/sale/editor/SaleEditDlgForm.h"
#include "Src/sale/entry/EntryRow.h"
#include "Src/sale/list/SalesForm.h"
#include "Tests/Peers/desk/CashDesk.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/Windows.h"

#include <QTemporaryDir>

#include <gmock/gmock-matchers.h>

// A workstation under Ordinance N-18 with its cash register, two articles of its own, and a cashier who uses
// only the keyboard:
//
//     Aspirin  3800000000011  20 tablets   lot A1: 3 packs at 4.00, lot A2: 10 packs at 5.00
//     Syrup    3800000000028  a bottle     one lot: 5 at 7.50, bought at 3.75
class TCounterTest : public TOpenPharmacyTest, protected TAtTheKeyboard {
protected:
    static inline const QString AspirinCode = "3800000000011", SyrupCode = "3800000000028";

    TCounterTest()
    {
        N18Mode = true;
        AppOptions->SetBackupDir(Folder.path());
        Advanced().SetShowSaleItemsDiscountChangeWarning(false);
        Aspirin = AddArticle("АСПИРИН ЗА ПРОБА", AspirinCode, 20);
        FirstLot = AddLot(Aspirin, "A1", 60, Currency(4));
        SecondLot = AddLot(Aspirin, "A2", 200, Currency(5));
        Syrup = AddArticle("СИРОП ЗА ПРОБА", SyrupCode, 1);
        SyrupLot = AddLot(Syrup, "S1", 5, Currency(7.5));
        LastOldSale = GetMaxValue("ID", "SALE");
    }
    ~TCounterTest() override { N18Mode = false; }

    static TAppAdvancedOptions& Advanced() { return *AppOptions->AdvancedOptions(); }

    static int AddArticle(const QString& Name, const QString& Barcode, int Factor)
    {
        TArticle Article;
        Article.MakeNew(Factor, "таблетка");
        Article.SetCYR_NAME(Name);
        Article.SetANAME(Name);
        Article.SetBARCODE1(Barcode);
        Article.Save(false);
        return Article.ID();
    }

    static int AddLot(int ArticleID, const QString& ParcelNo, int Quantity, Currency Price,
                      int DaysLeft = 400)
    {
        const int ParcelID = NextID("PARCEL_ID"), ID = NextID("DELIVERY_ITEM_ID");
        Change(R"(INSERT INTO PARCEL (ID, ARTICLE_ID, PARCEL_NO, EXPIRY_DATE, IS_BLOCKED)
                  VALUES (:ID, :ARTICLE, :NO, :EXPIRY, 'F'))",
               {{"ID", ParcelID},
                {"ARTICLE", ArticleID},
                {"NO", ParcelNo},
                {"EXPIRY", QDate::currentDate().addDays(DaysLeft)}});
        Change(
            R"(INSERT INTO DELIVERY_ITEM (ID, DELIVERY_ID, PARCEL_ID, ARTICLEID, QUANTITY, QUANTITY_LEFT, SALE_PRICE,
                                             BUY_PRICE, SUPPLIER_UNIT_PRICE, VAT, SHELF_ID, CERTIFICATE_NO)
                  VALUES (:ID, (SELECT MAX(ID) FROM DELIVERY WHERE DEL_TYPE_ID = 1), :PARCEL, :ARTICLE, :QUANTITY,
                          :QUANTITY, :PRICE, :COST, :COST, 20, 1, 'C-7'))",
            {{"ID", ID},
             {"PARCEL", ParcelID},
             {"ARTICLE", ArticleID},
             {"QUANTITY", Quantity},
             {"PRICE", Price},
             {"COST", Price / 2}});
        return ID;
    }

    // Works in the window of a new or a stored sale. Answers whether it closed with a complete sale.
    bool Sell(const std::function<void(TSaleEditDlgForm& Editor)>& Work, int SaleID = -1)
    {
        EXPECT_TRUE(CheckN18DeviceBeforeSale());
        TSaleEditDlgForm Editor;
        if (SaleID > 0)
            Editor.LoadSale(SaleID);
        Answers.Do([&](TForm&) { Work(Editor); });
        return Editor.Execute();
    }

    // Runs Work, which brings up one message, and answers the message's text.
    QString Told(const std::function<void()>& Work, int Answer = mrOk)
    {
        QWidget* Window = QApplication::activeModalWidget();
        const qsizetype Before = Answers.Seen().size();
        Answers.CloseWith(Answer);
        Work();
        if (Window && Window->isVisible())
            Return(*Window);
        return Answers.Seen().value(Before);
    }

    // Prepares the next storno: the article and packs that
    // come back, and the clicks on the messages after it.
    void PrepareStorno(int ArticleID, const QString& Packs, const QStringList& Clicks)
    {
        Answers.Do([=](TForm& Form) {
            TDataSet& Lines = *Find<TGrid>(Form, "dgrItems")->DataSet();
            ASSERT_TRUE(Lines.Locate("ARTICLE_ID", ArticleID));
            Lines.Edit();
            Lines["DELTA_QUANTITY"] = Packs;
            Lines.Post();
            Find<TAction>(Form, "acOk")->Execute();
        });
        for (const QString& Click : QStringList{"acOk", "OK"} + Clicks) // the reason, and the money in the till
            Answers.Click(Click);
    }

    int NewSales()
    {
        return There(QString("SELECT COUNT(DISTINCT SALE_ID) FROM SALE_ITEM WHERE SALE_ID > %1")
                         .arg(LastOldSale))
            .toInt();
    }
    static int LastSale() { return GetMaxValue("ID", "SALE"); }

    QTemporaryDir Folder;
    TCashDesk Desk;
    int Aspirin, Syrup, FirstLot, SecondLot, SyrupLot, LastOldSale;
};

// Types once into the window that is shown while a receipt is printed.
struct TImpatientCashier : QObject {
    TImpatientCashier() { qApp->installEventFilter(this); }

    bool eventFilter(QObject* Target, QEvent* Event) override
    {
        auto* Busy = qobject_cast<TBusyForm*>(Target);
        if (Busy && Event->type() == QEvent::Paint && Types &&
            std::ranges::any_of(Busy->findChildren<QLabel*>(),
                                [](QLabel* Label) { return Label->text().contains("фискален бон"); }))
            QTimer::singleShot(0, Busy, [Busy, Now = std::exchange(Types, {})] { Now(*Busy); });
        return false;
    }

    std::function<void(QWidget& Window)> Types;
};

MATCHER_P(Says, Text, "")
{
    *result_listener << qPrintable(arg);
    return arg.contains(Text);
}
