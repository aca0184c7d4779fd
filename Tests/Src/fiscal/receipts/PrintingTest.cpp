#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/fiscal/communicator/DevicePayments.h"
#include "Src/fiscal/devices/PaymentCodes.h"
#include "Src/fiscal/documents/Cents.h"
#include "Tests/Src/fiscal/receipts/Counter.h"

#include <random>

using testing::HasSubstr;

namespace {

class Printing : public TDeviceTest {
protected:
    static QString CodeOf(int PaymentIndex)
    {
        const bool IsTerminalCard = FDComSettings().DeviceType == dtDatecsX && PaymentIndex == 3;
        return PaymentCode(FDComSettings().DeviceType, IsTerminalCard ? 1 : MapFDPaymentIndex(PaymentIndex));
    }

    TReceiptSource StoredStorno()
    {
        Change(
            "INSERT INTO SALE_COR (ID, SALE_ID, DOCUMENT_NO, DOCUMENT_DATE) VALUES (9001, :SALE, 9001, CURRENT_TIMESTAMP)",
            {{"SALE", Sale.DocumentID}});
        Note.SetN18DocumentType(dtSaleCor);
        EXPECT_TRUE(AssignN18DocumentUNP(Note, GetCurrentUserID(), Sale.DocumentID));
        ChangeDatabase({}, [&] { Note.Insert(9001); });
        return {.Kind = EReceiptKind::Storno,
                .DocumentID = 9001,
                .DocumentNo = 5,
                .PaymentTypeID = ptCard,
                .Total = 9,
                .Storno = {.SaleID = Sale.DocumentID, .FreesPrescriptionNo = true},
                .Lines = {SoldLine("Аспирин 500 мг", 2, 9), SoldLine("Витамин С 500 мг", 0, 0)}};
    }

    TN18Document Note;
};

ON_EVERY_FAMILY(Printing);

} // namespace

TEST_P(Printing, ASaleComesOutLineForLineAndItsNumberIsStored)
{
    AppOptions->SetN18FDPaperIndex(2);
    AppOptions->SetCashRegisterPaperWidthPosFix(GetParam() == "daisy" ? 2 : 0);
    AppOptions->SetShowDocNoInTickets(true);
    FDOptions().N18LogFPCommands = true;
    PayPartly(Sale, ptCard, 10);
    Till.Report(false);

    ASSERT_EQ(Print(), EReceipt::Printed);

    const QStringList Script{
        "P,1,______,_,__;АСПИРИН 500 МГ                  ;;;;;",
        "P,1,______,_,__;2 ОП.                      10.00;;;;;",
        "P,1,______,_,__;ТО 10.00 %                 -1.00;;;;;",
        "P,1,______,_,__;СТ-СТ                       9.00;;;;;",
        "S,1,______,_,__;СУМА:;9.00;1.000;1;1;2;0;0;",
        "P,1,______,_,__;ВИТАМИН С 500 МГ                ;;;;;",
        "P,1,______,_,__;1 ОП.                       8.00;;;;;",
        "P,1,______,_,__;ТО 10.00 %                 -0.80;;;;;",
        "P,1,______,_,__;СТ-СТ                       7.20;;;;;",
        "S,1,______,_,__;СУМА:;7.20;1.000;1;1;2;0;0;",
        "P,1,______,_,__;--------------------------------;;;;;",
        "P,1,______,_,__;ПРОДАЖБА N 1234                 ;;;;;",
        "T,1,______,_,__;3;     10.00;;;;",
        "T,1,______,_,__;",
    };
    const QString Log = Folder.filePath("FPLog/" + Document.N18UNP());
    EXPECT_EQ(FromWin1251(ReadFile(Log + ".log")), Script.join("\r\n") + "\r\n");
    EXPECT_TRUE(
        ReadFile(Log + ".err.log").endsWith("close fiscal -> ok\r\ngetting document no: 2 -> ok\r\n"));
    qsizetype OnPaper = 0;
    for (const QString& Text : Script.filter(QRegularExpression("^P")))
        EXPECT_GT(OnPaper = Desk.Paper.indexOf(Text.mid(16, 32), OnPaper + 1), 0) << Text.toStdString();
    ASSERT_EQ(Desk.Receipts().size(), 1u);
    EXPECT_EQ(Desk.Receipts()[0].UNP, Document.N18UNP());
    EXPECT_EQ(Desk.Receipts()[0].Paid, (QMap<QString, Currency>{{CodeOf(3), 10}, {CodeOf(0), Lv(6.2)}}));
    EXPECT_EQ(Document.N18FDDocumentNo(), 2);
    EXPECT_EQ(Stored(), "T 2");
    EXPECT_EQ(Notes(), 0);

    EXPECT_EQ(Print(), EReceipt::Printed);
    EXPECT_EQ(Desk.Receipts().size(), 1u) << "never a second one";
}

TEST_P(Printing, TheDevicesTotalsAreTheSumToPay)
{
    std::mt19937 Dice(18);
    const auto Below = [&](unsigned Limit) { return static_cast<int>(Dice() % Limit); };
    const auto Less = [](Currency Amount, double Discount, TDiscountMethod Method) {
        return Method == dmMathematical ? Amount * (1 - Discount / 100) : Amount / (1 + Discount / 100);
    };
    for (int Round = 0; Round < 90; ++Round) {
        TReceiptSource Source{
            .Kind = QList{EReceiptKind::Sale, EReceiptKind::Prescription, EReceiptKind::Storno}[Round % 3],
            .PaymentTypeID = Below(2) ? ptCash : ptCard,
            .Discount = Below(2) * Below(4000) / 100.0,
            .DiscountMethod = Below(2) ? dmCommercial : dmMathematical,
            .Storno = {.SaleID = Sale.DocumentID - 1}};
        const bool IsOfFund = Source.Kind == EReceiptKind::Prescription;
        AppOptions->SetN18FDUseCashRegNZOKPaymentTicket(Below(2));
        Currency Fund;
        for (int Lines = 1 + Below(5); Lines > 0; --Lines) {
            TReceiptLine Line =
                SoldLine("Бинт", 1, (1000 + Below(400000)) / 10000.0, QList{0, 9, 20}[Below(3)]);
            Line.Discount = Below(2) * Below(30);
            Line.Total = Less(Line.Gross, Line.Discount, Source.DiscountMethod);
            if (IsOfFund) {
                Line.Total = ToCents(Line.Total);
                Fund += Line.FundShare = Lv(Below(3000) / 100.0);
            }
            Source.Total += Line.Total;
            Source.Lines += Line;
        }
        Source.Total = ToCents(Less(Source.Total, Source.Discount, Source.DiscountMethod));
        Currency ByCard =
            Source.PaymentTypeID == ptCard && Source.Kind != EReceiptKind::Storno ? Source.Total : 0;
        if (Source.Kind == EReceiptKind::Sale && Below(2))
            PayPartly(Source, ptCard, ByCard = ToCents(Source.Total * Below(5) / 4));

        SCOPED_TRACE(Round);
        ASSERT_EQ(PrintReceipt(Source, Document), EReceipt::Printed);
        const TTill::TReceipt& Receipt = Desk.Receipts().at(static_cast<size_t>(Round));
        EXPECT_EQ(Receipt.Mode == TTill::Storno, Source.Kind == EReceiptKind::Storno);
        EXPECT_EQ(Receipt.Total, Source.Total + Fund);
        EXPECT_EQ(std::accumulate(Receipt.Paid.begin(), Receipt.Paid.end(), Currency()), Receipt.Total);
        EXPECT_EQ(Receipt.Paid.value(CodeOf(3)), ByCard);
        if (AppOptions->N18FDUseCashRegNZOKPaymentTicket()) {
            EXPECT_EQ(Receipt.Paid.value(CodeOf(4)), Fund);
        }
    }
}

TEST_P(Printing, AStornoRefundsCashAndMarksItsSaleWithItsReceipt)
{
    ASSERT_EQ(Print(), EReceipt::Printed);
    AppOptions->SetShowDocNoInTickets(true);
    const TReceiptSource Storno = StoredStorno();
    const auto Marks = [&] {
        return GetQueryValue(R"(SELECT N.IS_STORNED || ' ' || D.SALE_DOC_NO
                                FROM N18_SALE N
                                JOIN DRUG_SALE D ON D.ID = N.ID
                                WHERE N.ID = :ID)",
                             {{"ID", Sale.DocumentID}})
            .toString();
    };
    Change("UPDATE OR INSERT INTO DRUG_SALE (ID, DRUG_TYPE_ID, SALE_DOC_NO) VALUES (:ID, 1, 4455)",
           {{"ID", Sale.DocumentID}});

    Desk.PullOut();
    Answers.Click("OK");
    EXPECT_EQ(PrintReceipt(Storno, Note), EReceipt::NotPrinted);
    EXPECT_EQ(Marks(), "F 4455");

    Desk.PlugIn();
    ASSERT_EQ(PrintReceipt(Storno, Note), EReceipt::Printed);
    EXPECT_EQ(Marks(), "T 0");
    EXPECT_EQ(SettleReceipt(9001, dtSaleCor), EReceipt::Printed);
    EXPECT_EQ(GetQueryValue("SELECT FD_DOCUMENT_NO FROM N18_SALE_COR WHERE ID = 9001"), 2);
    const TTill::TReceipt& Receipt = Desk.Receipts().back();
    EXPECT_EQ(Receipt.UNP, Document.N18UNP());
    EXPECT_EQ(Receipt.Items, 1);
    EXPECT_EQ(Receipt.Paid, (QMap<QString, Currency>{{CodeOf(0), 9}}));
    EXPECT_EQ(Desk.Paper.filter("СТОРНО N 5 ПРОД. N ").size(), 1);
}

TEST_P(Printing, ARefusalIsToldAndLeavesNothingOpen)
{
    Sale.PaymentTypeID = ptCard;
    const std::vector<std::function<void(bool On)>> Troubles{
        [&](bool On) { Desk.Device->IsPaperOut = On; },
        [&](bool On) { Till.RefusedPayment = On ? CodeOf(3) : ""; },
        [&](bool On) {
            GetParam() == "eltrade" ? void(Desk.Device->IsJournalEnding = On)
                                    : void(Desk.Device->Password = On ? "0000" : "7316");
        },
    };
    for (const auto& Trouble : Troubles) {
        Trouble(true);
        Answers.CloseWith(mrCancel);
        EXPECT_EQ(Print(), EReceipt::NotPrinted);
        EXPECT_EQ(Till.Mode(), TTill::Closed) << Answers.Last();
        EXPECT_EQ(Stored(), "F 0");
        EXPECT_EQ(GetQueryValue("SELECT COUNT(*) FROM PENDING_RECEIPT WHERE IS_OWED IS DISTINCT FROM 'T'"),
                  0);
        Trouble(false);
    }
    EXPECT_THAT(Answers.Seen().first().toStdString(), HasSubstr("харти"));
    EXPECT_EQ(Print(), EReceipt::Printed);
    EXPECT_EQ(Desk.Receipts().size(), 1u);
}

TEST_P(Printing, YesterdaysReportIsOfferedWhereItMayBeMissing)
{
    Till.IsReportDue = true;
    if (GetParam() != "tremol") { // Tremol's device doesn't say that the report is missing
        Answers.Do([&](TForm& Question) {
            Desk.Device->IsPaperOut = true; // there is no paper for the report either
            Question.CloseWith(mrOk);
        });
        Answers.Click("OK", "харти");
        EXPECT_EQ(Print(), EReceipt::NotPrinted);
        Desk.Device->IsPaperOut = false;
        Answers.Click("OK", "Да се отпечата ли отчетът сега?");
    }
    Answers.Click("OK");
    EXPECT_EQ(Print(), EReceipt::NotPrinted);
    EXPECT_EQ(Till.IsReportDue, GetParam() == "tremol");
    Till.IsReportDue = false;
    EXPECT_EQ(Print(), EReceipt::Printed);
}

// The cable is cut after each command in turn, so that its reply is lost, and is whole again when the cashier
// repeats the receipt.
TEST_P(Printing, WhereverTheDeviceFallsSilentOneReceiptComesOut)
{
    PayPartly(Sale, ptCard, 10);
    int Questions = 0;
    const auto Answer = std::exchange(TForm::BeforeModal, [&](TForm& Form) {
        auto* Yes = Form.findChild<QAbstractButton*>("Yes");
        Questions += Yes != nullptr;
        (Yes ? Yes : Find<QAbstractButton>(Form, "OK"))->click();
        return true;
    });
    QSet<EReceipt> Outcomes;
    for (int Cut = 1, Replies = 1; Replies >= Cut - 1; ++Cut) {
        SCOPED_TRACE(Cut);
        Unprint();
        Replies = 0;
        const size_t Before = Desk.Receipts().size();
        Desk.PullOutWhen([&](const TTill&) { return ++Replies == Cut; });
        const EReceipt First = Print();
        Outcomes += First;
        const bool IsOut = Desk.Receipts().size() > Before;
        EXPECT_NE(First, IsOut ? EReceipt::NotPrinted : EReceipt::Printed);
        if (First == EReceipt::Unknown) {
            EXPECT_EQ(SettleReceipt(Sale.DocumentID), EReceipt::Unknown) << "not without the device";
        }

        Desk.PullOutWhen({});
        Desk.PlugIn();
        Questions = 0;
        EXPECT_EQ(Print(), EReceipt::Printed);
        EXPECT_TRUE(CheckN18DeviceConnection());
        EXPECT_LE(Questions, IsOut && First == EReceipt::Unknown ? 1 : 0)
            << "the cashier is asked only what the device can't tell";
        ASSERT_EQ(Desk.Receipts().size(), Before + 1);
        EXPECT_EQ(Desk.Receipts().back().Total, Sale.Total);
        EXPECT_EQ(Desk.Receipts().back().Paid.value(CodeOf(3)), 10);
        EXPECT_EQ(Till.Mode(), TTill::Closed);
        EXPECT_EQ(Notes(), 0);
        EXPECT_EQ(Stored(), QString("T %1").arg(Till.DocumentNo())) << "also a number that was lost at first";
    }
    EXPECT_EQ(Outcomes.size(), 3);
    TForm::BeforeModal = Answer;
}
