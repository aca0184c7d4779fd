#include "Bench/random-user/Tasks.h"

#include "Bench/random-user/Journal.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"

#include <QFile>

QStringList TTask::StepsIn(const QString& Window, const TAny& Any) const
{
    for (const THabit& Habit : Habits)
        if (Window.contains(Habit.Window))
            return Habit.Steps;
    return HabitIn(Window, Any);
}

std::vector<TTask> EverydayTasks(const TAny& Any)
{
    const QString Done = "key|Ctrl+Return", Paid = "key|F3";
    const auto Pack = [&] {
        return "scan|" + Any({"3809990000017", "3809990000031", "3809990000055", "2", "5", "7", "10"});
    };
    const auto LastSale = [](const QString& Kind) {
        return GetQueryValue("SELECT MAX(DOCUMENT_NO) FROM SALE WHERE SALE_TYPE_ID = 1 AND " + Kind)
            .toString();
    };
    const auto CountOf = [](const QString& Table) {
        return GetQueryValue("SELECT COUNT(*) FROM " + Table).toInt();
    };
    const QString LastDelivery =
        GetQueryValue("SELECT MAX(DOCUMENT_NO) FROM DELIVERY WHERE DEL_TYPE_ID = 1").toString();
    // Like most people he types no year. The window proposes this month, in whose first days nothing is owed
    // yet.
    const QString TwoMonthsAgo = N18Date().addMonths(-2).toString("dd.MM");
    const auto Selling = [](const QStringList& Steps) {
        return std::vector<TTask::THabit>{{"SaleEditDlg", Steps}};
    };
    const auto Returning = [&](const QString& Sale, const QStringList& Lines) {
        return std::vector<TTask::THabit>{{"SaleCorrectionParam", {"text|edSale|" + Sale, Done}},
                                          {"SaleCorrectionEdit", Lines + QStringList{"run|acFinish"}},
                                          {"N18StornoSale", Lines + QStringList{"run|acOk"}}};
    };
    const auto WritingOff = [&](const QStringList& Steps) {
        return std::vector<TTask::THabit>{{"IzpisvaneArticleEdit", Steps},
                                          {"IzpisvaneParcelEdit", {"grid|dgrParcels|enter,0,6,1", Done}}};
    };
    static constexpr char Sales[] = "SELECT COUNT(*) FROM SALE WHERE SALE_TYPE_ID = 1",
                          Invoices[] = "SELECT COUNT(*) FROM SALE WHERE INVOICE_NO > 0",
                          Returns[] = "SELECT COUNT(*) FROM SALE_COR",
                          Prescriptions[] = "SELECT COUNT(*) FROM PRESCRIPTION",
                          Deliveries[] = "SELECT COUNT(*) FROM DELIVERY",
                          Orders[] = "SELECT COUNT(*) FROM DELIVERY_ORDER",
                          Issues[] = "SELECT COUNT(*) FROM INV_COR";
    return {
        {"sell", {"acDirectSales"}, Selling({Pack(), Pack(), Paid}), Sales},
        {"sell after a change of mind",
         {"acDirectSales"},
         Selling({Pack(), Pack(), "key|Up", "run|acDelete", Pack(), "key|Up", "text|edQuantity|2", Paid}),
         Sales},
        {"sell with a discount",
         {"acDirectSales"},
         Selling({Pack(), "text|edTotalDiscount|" + Any({"5", "3,33", "10"}), Paid}),
         Sales},
        {"sell by card", {"acDirectSales"}, Selling({Pack(), "choose|cbxPaymentType|1", Paid}), Sales},
        {"sell with an invoice",
         {"acDirectSales"},
         Selling({Pack(), "key|F2", "click|cbInvoice", "text|edCustomerCompanyName|Кооперация Изгрев",
                  "text|edCustomerCompanyAddress|София", "text|edBulstat|999900187", "text|edMOL|Иван Иванов",
                  "text|edRecipientName|Иван Иванов", Paid}),
         Invoices},
        {"take a sale back",
         {"acDirectSaleCorrection"},
         Returning(LastSale("INVOICE_NO IS NULL"), {"run|acCancelWholeInvoice", "run|acStornAll"}),
         Returns},
        {"take an invoice back",
         {"acDirectSaleCorrection"},
         Returning(LastSale("INVOICE_NO > 0"), {"run|acCancelWholeInvoice", "run|acStornAll"}),
         Returns},
        {"prescribe",
         {"acNZOKSales"},
         {{"SaleNZOKEdit",
           {"text|edAmbSheetNo|" + QString::number(710000 + CountOf("PRESCRIPTION")), "scan|1",
            "scan|0100010001", "scan|" + Any({"5504129518", "5902079475", "8505179801"}), "text|edMKB|I10",
            "scan|CF110", "scan|28", Done}}},
         Prescriptions},
        {"take a prescription back", {"acNZOKSales"}, {{"SalesNZOK", {"run|acDelete"}}}, Returns},
        {"receive", {"acFreeDelivery"}, {}, Deliveries},
        {"correct a delivery",
         {"acDeliveryCorrection"},
         {{"DeliveryCorrectionInvoiceParams", {"text|edDeliveryNo|" + LastDelivery, Done}},
          {"DeliveryCorrectionEdit", {"run|acSetToZeroQuantity", Done}}},
         Issues},
        {"order",
         {"acOrder"},
         {{"MultipleDocumentLookup", {"key|Down", "key|Return", Done}},
          {"OrderForm", {"run|acAdd", "grid|TGrid#0|enter,0,5,2", "run|acOk"}}},
         Orders},
        {"write off", {"acDiscardArticles"}, WritingOff({"run|acAdd", Done}), Issues},
        {"write off after a change of mind",
         {"acDiscardArticles"},
         WritingOff({"run|acAdd", "run|acDelete", "run|acAdd", Done}),
         Issues},
        {"count", {"acStartFastInv", "acEditQuinto", "acEndFastInv"}, {}, Issues},
        {"pay a supplier",
         {"acPayToSupplier"},
         {{"PaymentParams",
           {"text|dtpStartDate|" + TwoMonthsAgo, "text|edSupplierCode|" + Any({"2", "3"}), Done}},
          {"PaymentForm",
           {QString("grid|dgrDocuments|go,%1,1").arg(CountOf("DELIVERY_PAYMENT") % 8), "run|acPay"}}},
         "SELECT COUNT(*) FROM DELIVERY_PAYMENT"},
        {"report", {"acDirectSales"}, {{"SalesForm", {"run|acPrint"}}}, nullptr},
    };
}

QList<TTaskEnd> ReadTaskEnds(const QString& File)
{
    QList<TTaskEnd> Ends;
    QFile Lines(File);
    if (!Lines.open(QIODevice::ReadOnly))
        return Ends;
    while (!Lines.atEnd()) {
        const QStringList Words = QString::fromUtf8(Lines.readLine()).chopped(1).split('|');
        Ends += {Words.value(0).toInt(), Words.value(1), Unfolded(Words.value(2))};
    }
    return Ends;
}
