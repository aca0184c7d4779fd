#pragma once

#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/nzok-dialogs/editor/SaleNZOKEditDlgForm.h"
#include "Src/nzok-dialogs/NZOKDialogs.h"
#include "Tests/Src/sale/counter/Counter.h"

// A counter with the fund's medicines and patients of the sample.
class TFundCounterTest : public TCounterTest {
protected:
    static inline const QString Doctor = "0100010001";
    static inline const QString NewPatient = "5504129518", ProtocolPatient = "6809239486",
                                ChronicPatient = "5902079475";

    TFundCounterTest()
    {
        ConnectNZOKDialogs();
        General.SetPRESCR_DEF_PRICE_FROM_DELS(false);
        AppOptions->SetN18FDUseCashRegNZOKPaymentTicket(true); // the same as at the sample's workstation
        AppOptions->SetN18FDCashRegisterNZOKPaymentType(5);
    }

    // Runs Work on a connection of its own.
    void AtAnotherWorkstation(const std::function<void()>& Work)
    {
        const QScopedValueRollback Own(DM);
        TDM Other;
        Other.Connect(Pharmacy.Path(), "SYSDBA", {});
        Work();
    }

    // Works in the window of a new or a stored prescription. Answers whether it closed with a complete one.
    bool Serve(const std::function<void(TSaleNZOKEditDlgForm& Editor)>& Work, int SaleID = -1)
    {
        EXPECT_TRUE(CheckN18DeviceBeforeSale());
        TSaleNZOKEditDlgForm Editor;
        if (SaleID > 0)
            Editor.LoadSale(SaleID);
        Answers.Do([&](TForm&) { Work(Editor); });
        return Editor.Execute();
    }

    // Presses Enter until the field has the focus.
    static void EnterTo(QWidget& Editor, const QString& Field)
    {
        for (int Step = 0; Step < 20 && Focused(Editor) != Field; ++Step)
            Press(Qt::Key_Return);
        ASSERT_EQ(Focused(Editor), Field);
    }

    void FillHead(QWidget& Editor, const QString& Patient)
    {
        EnterTo(Editor, "edAmbSheetNo");
        Scan(QString::number(++SheetNo));
        Scan("1");
        Scan(Doctor);
        Scan(Patient);
    }

    // Enters a line from the diagnosis to the days of therapy, and takes the proposed lots.
    void FillLine(QWidget& Editor, const QString& MKB, const QString& Code, const QString& Quantity)
    {
        EnterTo(Editor, "edMKB");
        Scan(MKB);
        Scan(Code);
        Answers.Do([](TForm&) { Press(Qt::Key_Return, Qt::ControlModifier); });
        Scan(Quantity);
        Return(Editor);
        ASSERT_EQ(Focused(Editor), "edItemPeriod");
        Scan("30");
    }

    static void Confirm() { Press(Qt::Key_Return, Qt::ControlModifier); }

    static int ArticleOf(const QString& Code)
    {
        return GetQueryValue("SELECT ID FROM ARTICLE_NZOK WHERE NZOK_CODE = :CODE", {{"CODE", Code}}).toInt();
    }
    static int FundStock(const QString& Code) { return GetArticleQuantityLeft(ArticleOf(Code), dkNZOK); }

    int SheetNo = 700100;
};
