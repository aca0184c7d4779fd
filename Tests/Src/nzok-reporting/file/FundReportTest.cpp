#include "Src/nzok-reporting/file/FundReport.h"
#include "Library/exchange/XMLNodes.h"
#include "Library/files/Folders.h"
#include "Platform/files/Files.h"
#include "Platform/xml/XMLDocument.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/ProgramClock.h"
#include "Src/nzok-reporting/claim/LotDataCheck.h"
#include "Src/nzok-reporting/file/ReportChecks.h"
#include "Src/shared-ui/messages/NZOKUpdateProcessForm.h"
#include "Tests/Peers/gateway/ReportSchema.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/Windows.h"

#include <QTemporaryDir>

namespace {

// The last half-month of the sample.
class FundReports : public TOpenPharmacyTest {
protected:
    FundReports()
    {
        GetHalfMonthPeriod(N18Date(), First, Last);
        GetHalfMonthPeriod(First.addDays(-1), First, Last);
        General.SetCompanyNZOKIBANBankAccount("BG80BNBG96611020345678");
        General.SetNHIF2019XMLExportEMVSData(true);
        General.Save();
    }

    TReportHead Head() const { return {.IsElectronic = true, .First = First, .Last = Last}; }
    TFundClaim Claim() const { return TFundClaim(DM->MainTransaction, First, Last); }

    // The sale of the only prescription with this medicine.
    static int SaleWith(const QString& Code, const QString& Where = "TRUE")
    {
        return GetQueryValue(QString(R"(SELECT MAX(I.SALE_ID)
                                        FROM SALE_ITEM I
                                        JOIN ARTICLE_NZOK Z ON Z.ID = I.ARTICLE_ID
                                        JOIN PARCEL P ON P.ARTICLE_ID = Z.ID AND P.PARCEL_NO STARTING WITH 'HM'
                                        JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID AND L.PARCEL_ID = P.ID
                                        JOIN PRESCRIPTION_ADD C ON C.ID = I.SALE_ID
                                        WHERE Z.NZOK_CODE = :CODE AND C.IS_CHECKED = 'T' AND I.IS_STORNED = 'F' AND %1)")
                                 .arg(Where),
                             {{"CODE", Code}})
            .toInt();
    }

    QStringList Remarks() const
    {
        QStringList Texts;
        for (const TReportRemark& Remark : CheckFundClaim(DM->MainTransaction, Claim(), First, Last).Remarks)
            Texts << Remark.Text;
        return Texts;
    }

    QDate First, Last;
};

} // namespace

TEST_F(FundReports, HoldsWhatTheFundsSchemaAllowsAndTheClaimIsWorth)
{
    // The schema refuses only one prescription: its practice doesn't exist.
    const TFundClaim Claimed = Claim();
    const TXMLDocument Report = TXMLDocument::FromBytes(WriteFundReport(Claimed, Head()));
    EXPECT_NO_THROW(CheckReportSchema(*Report.Root()));

    Currency Paid, Fund, Lines;
    int Foreigners = 0, Devices = 0, Electronic = 0;
    for (const TXMLNode& Prescription : Report.Root()->ChildNodes()) {
        const TXMLNode* Of = XMLFindChildNode("PrescriptionHeader", &Prescription);
        if (!Of)
            continue;
        Paid += Currency::FromString(XMLGetAttributeText("totalAmount", Of));
        Fund += Currency::FromString(XMLGetAttributeText("amountToBePaid", Of)) +
                Currency::FromString(XMLGetAttributeText("fixedAmount", Of));
        Foreigners += XMLFindChildNode("EUInfo", XMLFindChildNode("Patient", Of)) != nullptr;
        Electronic += XMLGetAttributeText("prescriptionNo", Of) == "26001A002001";
        for (const TXMLNode& Drug : Prescription.ChildNodes()) {
            if (Drug.Name() == "PrescriptionDrug")
                Lines += Currency::FromString(XMLGetAttributeText("totalValue", &Drug));
            Devices += XMLGetAttributeText("drugNHIFCode", &Drug) == "AF901";
        }
    }
    const TReportTotals Totals = TotalsOf(Claimed);
    EXPECT_EQ((QVariantList{Paid, Lines, Fund}),
              (QVariantList{Totals.GrandTotal, Totals.GrandTotal, Totals.TotalValueOfDrugs}));
    EXPECT_EQ((QList{Foreigners, Electronic}), (QList{1, 1}));
    EXPECT_GE(Devices, 1);

    // In older reports each line names its wholesalers.
    GetNZOKWholesalerCodeNotRequiredStartDate.Write(Last.addDays(1));
    const QByteArray Older = WriteFundReport(Claimed, Head());
    EXPECT_TRUE(Older.contains("<Wholesaler wholesalerCode=\"SA\""));
    EXPECT_NO_THROW(CheckReportSchema(*TXMLDocument::FromBytes(Older).Root()));
}

TEST_F(FundReports, OldHalfMonthsAreTwoTextFiles)
{
    General.SetNZOK_NEXT_EXPORT_NO(0xFFF);
    General.Save();
    const QString Path = GetTempFolder() + General.PHARMACY_NO() + "FFF";
    Answers.Click("acClose"); // closes the log
    Answers.Click("OK");
    Answers.Click("OK"); // tells where the files are
    EXPECT_TRUE(ExportNZOKReportText({}, "41", Last, First, Last, false));
    EXPECT_EQ(There("SELECT NZOK_NEXT_EXPORT_NO FROM COMPANY_DATA"), 0);

    const QByteArray Text = ReadFile(Path + ".txt");
    const qsizetype End = Text.indexOf("CHKSUM_START\r\n");
    EXPECT_EQ(Text.mid(End), "CHKSUM_START\r\n" + QByteArray::number(End) + "\r\nCHKSUM_END\r\n");
    EXPECT_EQ(Text.count("PHARMA_START"), qsizetype(Claim().Prescriptions().size()));
    EXPECT_EQ(Text.count("PRESCR_END"), Text.count("PHARMA_START"));
    EXPECT_TRUE(ReadFile(Path + "9.txt").contains("|AF101|SA|     60|220001"));
    QFile::remove(Path + ".txt");
    QFile::remove(Path + "9.txt");

    Answers.Click("acClose");
    Answers.Click("OK");
    EXPECT_REFUSAL(ExportNZOKReportText({}, "41", Last, First, Last), "която шифрова файловете за НЗОК")
        << "nobody has the fund's encrypter";
    QFile::remove(GetTempFolder() + General.PHARMACY_NO() + "000.txt");
    QFile::remove(GetTempFolder() + General.PHARMACY_NO() + "0009.txt");
}

TEST_F(FundReports, EachSpoiledPrescriptionRaisesItsOwnLine)
{
    General.SetUseNZOKReportQntRecalc2020(true);
    const int Plain = SaleWith("AF101"), Foreign = SaleWith("RF101"), PartB = SaleWith("CF110");
    const struct {
        const char* Change;
        int SaleID;
        const char* Line;
    } Cases[] = {
        {"UPDATE DOCTOR SET UIN = '123' WHERE ID = (SELECT DOCTOR_ID FROM PRESCRIPTION WHERE ID = :ID)",
         Plain, "УИН на лекаря в рецепта номер"},
        {"UPDATE PATIENT SET EGN = '5504129519' WHERE ID = (SELECT CUSTOMER_ID FROM SALE WHERE ID = :ID)",
         Plain, "ЕГН на пациента в рецепта"},
        {"DELETE FROM PATIENT_EU_INFO WHERE ID = (SELECT CUSTOMER_ID FROM SALE WHERE ID = :ID)", Foreign,
         "Не са попълнени данни за външноосигурен"},
        {"UPDATE PATIENT_EU_INFO SET COUNTRY_CODE = 'QQ' WHERE ID = (SELECT CUSTOMER_ID FROM SALE WHERE ID = :ID)",
         Foreign, "Кодът на държавата на чужденеца"},
        {"UPDATE PATIENT_EU_INFO SET VALID_TO_DATE = '2001-01-01' WHERE ID = (SELECT CUSTOMER_ID FROM SALE WHERE ID = :ID)",
         Foreign, "Началната дата на валидност"},
        {"UPDATE PRESCRIPTION SET AMB_SHEET_NO = ' ' WHERE ID = :ID", Plain,
         "Няма данни за номер на амбулаторен лист"},
        {"UPDATE PRESCRIPTION SET PRESCRIPTION_DATE = (SELECT CAST(SALE_DATE AS DATE) FROM SALE WHERE ID = :ID) WHERE ID = :ID",
         PartB, "Невалидна дата на обслужване"},
        {"UPDATE PRESCRIPTION SET PRESCRIPTION_NO = PRESCRIPTION_NO - 1 WHERE ID = :ID", Plain,
         "Съществуват повече от една рецепта"},
        {"UPDATE SALE_ITEM SET UNIT_SALE_PRICE = 900 WHERE SALE_ID = :ID", Plain, "надвишава"},
        {"UPDATE PRESCRIPTION_ITEM SET MKB = '' WHERE ID IN (SELECT ID FROM SALE_ITEM WHERE SALE_ID = :ID)",
         Plain, "Не е въведено МКБ"},
        {"UPDATE PRESCRIPTION_ITEM SET MKB = 'e11.9' WHERE ID IN (SELECT ID FROM SALE_ITEM WHERE SALE_ID = :ID)",
         Plain, "Грешно МКБ (e11.9)"},
        {"UPDATE PRESCRIPTION_ITEM SET PERIOD = 0 WHERE ID IN (SELECT ID FROM SALE_ITEM WHERE SALE_ID = :ID)",
         Plain, "Невалиден брой дни"},
        {"UPDATE SALE_ITEM SET UNIT_SALE_PRICE = UNIT_SALE_PRICE - 1 WHERE SALE_ID = :ID;"
         "UPDATE PRESCRIPTION_ITEM SET UNIT_REIMBURSATION_PRICE = UNIT_REIMBURSATION_PRICE - 1 WHERE ID IN (SELECT ID FROM SALE_ITEM WHERE SALE_ID = :ID)",
         Plain, "e по-ниска от определена реимбурсация"},
        {"UPDATE NHIF_ART_NZOK_HIST SET IS_ACTIVE = 'F' WHERE NZOK_CODE = 'AF101' AND :ID > 0", Plain,
         "AF101 в рецепта номер"},
        {"DELETE FROM NHIF_ART_NZOK_HIST WHERE NZOK_CODE = 'AF101' AND :ID > 0", Plain, "а не в опаковки"},
        {"UPDATE PARCEL SET PARCEL_NO = NULL WHERE ID = (SELECT PARCEL_ID FROM DELIVERY_ITEM WHERE ID = (SELECT DELIVERY_ITEM_ID FROM SALE_ITEM WHERE SALE_ID = :ID))",
         Plain, "Липсва информация за задължителен номер на партида по позиция AF101"},
    };
    const QStringList Before = Remarks();
    ASSERT_EQ(Before.filter("Лекарската практика").size(), 1) << "the sample's own";
    ASSERT_EQ(Before.filter("За периодът съществуват данни за 1 не").size(), 2);
    for (const auto& Case : Cases) {
        ASSERT_GT(Case.SaleID, 0) << Case.Line;
        QStringList New;
        try {
            ChangeDatabase({}, [&] {
                for (const QString& Sql : QString(Case.Change).split(';'))
                    ExecSQL(Sql, {{"ID", Case.SaleID}});
                New = Remarks();
                throw EAbort();
            });
        } catch (const EAbort&) {
        }
        for (const QString& Text : Before)
            New.removeOne(Text);
        EXPECT_EQ(New.size(), New.filter(Case.Line).size()) << New.join('\n').toStdString();
        EXPECT_GE(New.size(), 1) << Case.Line;
    }
}

TEST_F(FundReports, TakesItsNumberOnlyWithItsFile)
{
    General.SetNZOK_NEXT_EXPORT_NO(7);
    General.Save();
    const QTemporaryDir Folder;
    TNZOKUpdateProcessForm Log("");
    const TReportHead Numbered{.InvoiceNo = "41", .InvoiceDate = {2026, 3, 2}, .First = First, .Last = Last};
    EXPECT_REFUSAL(MakeFundReport(Numbered, Folder.filePath("none"), Log), "Грешка при записването на файла");
    EXPECT_EQ(There("SELECT NZOK_NEXT_EXPORT_NO FROM COMPANY_DATA"), 7);

    const TFundReport Made = MakeFundReport(Numbered, Folder.path(), Log);
    EXPECT_EQ(QFileInfo(Made.FileName).fileName(), "411_223000001_20260302_07.xml");
    EXPECT_TRUE(ReadFile(Made.FileName).contains("invoiceNo=\"41\" invoiceDate=\"2026-03-02\""));
    EXPECT_TRUE(ReadFile(Made.LogFileName).startsWith("{\\rtf1"));
    EXPECT_EQ(There("SELECT NZOK_NEXT_EXPORT_NO FROM COMPANY_DATA"), 8);
    EXPECT_EQ(There("SELECT COUNT(*) FROM RZOK_REPORT_STAT WHERE INVOICE_NO = 41"), 1);

    EXPECT_EQ(
        MakeFundReport({.First = {2001, 1, 1}, .Last = {2001, 1, 15}}, Folder.path(), Log).Prescriptions, 0);
    EXPECT_EQ(There("SELECT NZOK_NEXT_EXPORT_NO FROM COMPANY_DATA"), 8);
}

TEST_F(FundReports, MissingBatchesAreFilledInFromTheList)
{
    Answers.Click("OK");
    ShowNZOKLotDataCheck(false, Last, First);
    EXPECT_TRUE(Answers.Seen().last().startsWith("Няма позиции с липсващи данни"));

    const int SaleID = SaleWith("AF101");
    const QVariantList Lot = GetQueryValue(R"(SELECT L.ID, L.PARCEL_ID, L.ARTICLEID
                                              FROM SALE_ITEM I JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
                                              WHERE I.SALE_ID = :ID)",
                                           {{"ID", SaleID}})
                                 .toList();
    Change("UPDATE PARCEL SET PARCEL_NO = NULL, IS_BLOCKED = 'T' WHERE ID = :ID", {{"ID", Lot[1]}});
    Change(
        "INSERT INTO PARCEL (ID, ARTICLE_ID, PARCEL_NO, EXPIRY_DATE) VALUES (-7, :ARTICLE, 'X7', '2031-05-31')",
        {{"ARTICLE", Lot[2]}});
    Answers.Do([this](TForm& Form) {
        TDataSet& Rows = GridRows(Form);
        ASSERT_EQ(Rows.RowCount(), 1);
        EXPECT_EQ(Rows["NZOK_CODE"].AsString(), "AF101");
        Rows.Edit();
        Rows["EXPIRY_DATE"] = QVariant();
        Rows["PARCEL_NO"] = "X7";
        Rows.Post();
        EXPECT_EQ(Rows["EXPIRY_DATE"].AsDate(), QDate(2031, 5, 31)) << "known from another delivery";
        Form.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&Form));
        for (const char* Typed : {"X8", "30.06.2032"}) {
            TAtTheKeyboard::Type(Typed);
            TAtTheKeyboard::Press(Qt::Key_Return);
            QCoreApplication::processEvents(); // the cell closes a moment after its key
        }
        EXPECT_EQ(There("SELECT PARCEL_NO FROM PARCEL WHERE EXPIRY_DATE = '2032-06-30'"), "X8");
        Rows.Edit();
        Rows["PARCEL_NO"] = "X7";
        Rows["EXPIRY_DATE"] = QDate(2031, 5, 31);
        Rows.Post();
        Form.CloseWith(mrCancel);
    });
    ShowNZOKLotDataCheck(false, Last, First);
    EXPECT_EQ(GetQueryValue("SELECT PARCEL_ID FROM DELIVERY_ITEM WHERE ID = :ID", {{"ID", Lot[0]}}), -7);
    EXPECT_EQ(There("SELECT EXPIRY_DATE FROM PARCEL WHERE ID = -7").toDate(), QDate(2031, 5, 31));
    EXPECT_EQ(There("SELECT IS_BLOCKED FROM PARCEL WHERE ID = -7"), "T") << "as the goods were without it";
}
