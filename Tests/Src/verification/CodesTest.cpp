#include "Src/settings/AppGeneralOptions.h"
#include "Src/verification/codes/CyrillicRepair.h"
#include "Src/verification/codes/GS1Barcode.h"
#include "Src/verification/codes/LastScan.h"
#include "Src/verification/codes/ScannerKeys.h"
#include "Tests/Src/verification/Packs.h"

#include <QLineEdit>
#include <QScopedValueRollback>

using PackCodes = TPacksTest;

TEST_F(PackCodes, EveryWayToWriteAPackGivesItsFourValues)
{
    const QStringList Expected{"03809991000016", "x9/Y?.z", "L7a-1", "291231"};
    for (const QString Text : {
             "01038099910000161729123110L7a-1\x1d"
             "21x9/Y?.z",
             "01038099910000161729123110L7a-1·21x9/Y?.z",
             "]d2010380999100001621x9/Y?.z·1729123110L7a-1",
             "]C1·0103809991000016·17291231·10L7a-1·21x9/Y?.z·",
             "010380999100001671412345·3103000250112401011729123110L7a-1·91abc·21x9/Y?.z",
             "01038099910000161729123110Л7а-1·21ь9/Ъ?.з",
         }) {
        const TGS1Barcode Code(Text);
        EXPECT_TRUE(Code.IsComplete()) << qPrintable(Text);
        EXPECT_EQ(Code.Product().Key(), Expected) << qPrintable(Text);
    }
    EXPECT_EQ(RetypeInUSLayout("Вь7-й9бЩ.", TKeyboardLayout::BDS), "La7-x9/Y=");
}

TEST_F(PackCodes, DamagedCodesAreNotComplete)
{
    for (const QString& Text : QStringList{
             "", "0", "0103809991", "01038099910000161729123110L7a-121x9", "010380999100001610L7·21x9·172912",
             "01038099910000161729123110·21x9", "01ABCDEFGHIJKLMN1729123110L7·21x9",
             "010380999100001617AB123110L7·21x9", SamplePackCode("x9") + SamplePackCode("y8"),
             "01038099910000161729123110L7·21SERIAL90123456789071412345", QString("]\x1d·0™1").repeated(100)})
        EXPECT_FALSE(TGS1Barcode(Text).IsComplete()) << qPrintable(Text);
}

TEST_F(PackCodes, Dates)
{
    EXPECT_EQ(DecodeGS1Date("280200"), QDate(2028, 2, 29));
    EXPECT_EQ(DecodeGS1Date("291231"), QDate(2029, 12, 31));
    for (const char* Text : {"291300", "290230", "2912", "******", "29+1+1"})
        EXPECT_TRUE(DecodeGS1Date(Text).isNull()) << Text;
}

TEST_F(PackCodes, ALookupRegistersEachPackOnceAndLeavesOtherTextsAlone)
{
    EXPECT_EQ(ExtractScannedProductCode(SamplePackCode("A")), SampleProductCode);
    const int First = LastScan().PackID;
    ExtractScannedProductCode("]d2" + SamplePackCode("A"));
    EXPECT_EQ(LastScan().PackID, First);
    ExtractScannedProductCode(SamplePackCode("a"));
    EXPECT_NE(LastScan().PackID, First);
    EXPECT_EQ(ExtractScannedProductCode(SamplePackCode(QString("漢z").repeated(300))), SampleProductCode);

    for (const char* Text : {"0123456789012", "Аналгин", "4006381333931"}) {
        EXPECT_EQ(ExtractScannedProductCode(Text), "");
        EXPECT_EQ(LastScan().PackID, -1);
    }
    EXPECT_EQ(RowsOf("EMVS_PACK"), 3);
}

TEST_F(PackCodes, KeysCountForACodeAndLettersForAName)
{
    QLineEdit Edit;
    CaptureGS1ScannerKeys(Edit);
    const auto Key = [&](int ScanCode, const QString& Text, Qt::KeyboardModifiers Held = {}, int Name = 0,
                         QEvent::Type Type = QEvent::KeyPress) {
        QKeyEvent Event(Type, Name, Held, ScanCode + 8, 0, 0, Text);
        QCoreApplication::sendEvent(&Edit, &Event);
    };
    const auto Digits = [&](const QString& Text) {
        for (const QChar Digit : Text)
            Key(Digit == '0' ? 11 : Digit.digitValue() + 1, Digit);
    };

    // Scans on a Bulgarian keyboard: ]d2, then La- with the separator as Ctrl+], then /Y.
    Key(27, ";"), Key(32, "а"), Digits("201" + SampleProductCode + "1729123110");
    Key(38, "В", Qt::ShiftModifier), Key(30, "ь"), Key(12, "-"), Key(27, "", Qt::ControlModifier);
    Digits("21"), Key(53, "б"), Key(21, "Щ", Qt::ShiftModifier);
    EXPECT_EQ(TGS1Barcode(Edit.text()).Product().Key(),
              (QStringList{SampleProductCode, "/Y", "La-", "291231"}));

    // The next code replaces it, with Caps Lock on and the separator as Alt+029.
    Edit.selectAll();
    Digits("01" + SampleProductCode + "21"), Key(30, "A");
    for (const int Digit : {Qt::Key_0, Qt::Key_2, Qt::Key_9})
        Key(80, "", Qt::AltModifier | Qt::KeypadModifier, Digit);
    Key(56, "", {}, Qt::Key_Alt, QEvent::KeyRelease), Key(-8, "\x1d"), Digits("10");
    EXPECT_EQ(Edit.text(), "01" + SampleProductCode + "21a·10");

    Edit.clear();
    Key(32, "а"), Key(37, "н"), Digits("01");
    EXPECT_EQ(Edit.text(), "ан01");

    const QScopedValueRollback<TAppGeneralOptions*> BeforeTheLogin(GeneralOptions, nullptr);
    Edit.clear();
    Digits("01");
    EXPECT_EQ(Edit.text(), "01");
}
