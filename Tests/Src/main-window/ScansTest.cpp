#include "Library/Controls/DVEdit.h"
#include "Library/messages/InputForm.h"
#include "Platform/data/MemTable.h"
#include "Platform/reports/ReportPreview.h"
#include "Src/deliveries/Deliveries.h"
#include "Src/verification/codes/ScannerKeys.h"
#include "Tests/Src/main-window/MainWindow.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/Windows.h"

using MainWindowScans = TMainWindowTest;

TEST_F(MainWindowScans, PressNoButtonOfAMessageAndAreToldAfterIt)
{
    StartAs("Мария Петрова", "maria");
    Answers.Do([](TForm& Question) {
        for (const char* Code : {"3800012345678", "ОК12"}) // the second begins with a button's letter
            TAtTheKeyboard::Scan(Code);
        TAtTheKeyboard::Rest();
        EXPECT_TRUE(Question.isVisible());
        Question.CloseWith(mrCancel);
    });
    EXPECT_FALSE(ConfirmOkCancel("Да се изтрие ли?"));
    Answers.CloseWith(mrOk); // one message for all
    TAtTheKeyboard::Return(*Main);
    TAtTheKeyboard::Rest();
    EXPECT_TRUE(Answers.Seen().last().contains("\"3800012345678\", \"ОК12\""));
}

TEST_F(MainWindowScans, OfTheNextCustomerAreToldAfterThePageOnTheScreen)
{
    StartAs("Мария Петрова", "maria");
    TReportData Nothing;
    TReportPreview Invoice(std::make_unique<TReportPages>(TReportLayout::Read("\"Фактура\"\n"), Nothing));
    Answers.Do([](TForm& Page) {
        Page.setFocus();
        TAtTheKeyboard::Scan("3800012345678");
        TAtTheKeyboard::Rest();
        Page.CloseWith(mrCancel);
    });
    Invoice.ShowModal();
    Answers.CloseWith(mrOk);
    TAtTheKeyboard::Return(*Main);
    TAtTheKeyboard::Rest();
    EXPECT_TRUE(Answers.Seen().last().contains("3800012345678"));
}

TEST_F(MainWindowScans, AreNoQuantityPriceOrDateInTheCellsOfAnyWindow)
{
    StartAs("Мария Петрова", "maria");
    TMemTable Rows({{"QUANTITY", TFieldType::Integer},
                    {"PRICE", TFieldType::Currency},
                    {"EXPIRY_DATE", TFieldType::Date},
                    {"PACKS", TFieldType::String, 20},
                    {"PARCEL_NO", TFieldType::String, 20}});
    Rows.Open();
    const QVariantList Before{1, QVariant::fromValue(Currency(2)), QDate(2030, 1, 31), "1/5", "A1"};
    Rows.AppendRow(Before);
    Rows.First();
    TGrid Lines({{"QUANTITY", "Кол.", 9, Editable()},
                 {"PRICE", "Цена", 9, Editable()},
                 {"EXPIRY_DATE", "Годност", 9, Editable()},
                 {"PACKS", "Опак.", 9, Editable(), Aligned(Qt::AlignRight)},
                 {"PARCEL_NO", "Партида", 9, Editable()}});
    Lines.SetDataSet(&Rows);
    Lines.show();
    for (const char* Field : {"QUANTITY", "PRICE", "EXPIRY_DATE", "PACKS", "PARCEL_NO"}) {
        TAtTheKeyboard::Return(Lines);
        Lines.SetCurrentField(Field);
        const bool IsText = Field == QString("PARCEL_NO");
        if (!IsText)
            Answers.Click("OK");
        ScanAt(Lines, "00000024");
        Lines.CommitEntry();
        Rows.CheckBrowse();
        EXPECT_EQ(Rows[Field].AsString() == "00000024", IsText) << Field;
    }
    EXPECT_EQ(Rows.Current().Values().first(4), Before.first(4));
    Lines.SetCurrentField("QUANTITY");
    Answers.Click("OK");
    ScanAt(Lines, "7\t00000024"); // directly behind the Tab that leads to the price
    Lines.CommitEntry();
    EXPECT_EQ(Rows["QUANTITY"].AsInteger(), 7);
    EXPECT_EQ(Rows["PRICE"].AsCurrency(), Currency(2));
}

TEST_F(MainWindowScans, OfGoodsAreNoTextInAFieldForOthers)
{
    StartAs("Мария Петрова", "maria");
    QWidget Window;
    TDVEdit edInvoiceNo(etString), edArticle(etString);
    for (QLineEdit* Field : {&edInvoiceNo, &edArticle})
        Field->setParent(&Window);
    CaptureGS1ScannerKeys(edArticle);
    Window.show();
    TAtTheKeyboard::Return(Window);
    const auto Scanned = [&](QLineEdit& Field, const char* Code) {
        Field.setFocus();
        ScanAt(Window, Code);
        TAtTheKeyboard::Return(Window);
        return Field.text();
    };
    EXPECT_EQ(Scanned(edArticle, "3809990000086"), "3809990000086");
    EXPECT_EQ(Scanned(edInvoiceNo, "0003009001"), "0003009001") << "the supplier's paper has a barcode, too";
    Answers.Click("OK");
    EXPECT_EQ(Scanned(edInvoiceNo, "3809990000086"), "0003009001");
    edInvoiceNo.selectAll();
    Answers.Click("OK");
    Scanned(edInvoiceNo, "3809990000086");
    TypeText(&edInvoiceNo, "7");
    EXPECT_EQ(edInvoiceNo.text(), "7") << "as if nothing had been scanned";
}

TEST_F(MainWindowScans, DoNotConfirmAHalfTypedPrice)
{
    StartAs("Мария Петрова", "maria");
    TInputForm Price("Въведете нова прод. цена", "Нова цена :", mtCustom, "");
    Price.show();
    TAtTheKeyboard::Return(Price);
    TypeText(&*Price.edValue, "12.9");
    Answers.Click("OK");
    ScanAt(Price, "3809990000086");
    EXPECT_EQ(Price.edValue->text(), "12.9");
    EXPECT_TRUE(Price.isVisible());
}

TEST_F(MainWindowScans, LeadToTheNextArticleWhateverWasClickedInTheList)
{
    StartAs("Мария Петрова", "maria");
    const std::unique_ptr<TForm> Prices(NewChangeSalePricesForm());
    Prices->show();
    TAtTheKeyboard::Return(*Prices);
    ScanAt(*Prices, "3809990000017");
    Find<TAction>(*Prices, "acChangeAll")->Renew();
    for (QWidget* Clicked :
         {static_cast<QWidget*>(ButtonOf(*Find<TAction>(*Prices, "acChangeAll"))),
          Find<QWidget>(*Prices, "cbOnlyAvailable"), Find<QWidget>(*Prices, "cbDeliveryType")}) {
        Clicked->setFocus();
        ASSERT_TRUE(Clicked->hasFocus());
        ScanAt(*Prices, "000048"); // the end of a code that was held up
        EXPECT_EQ(Find<TDVEdit>(*Prices, "edArticle")->text(), "1");
        ScanAt(*Prices, "3809990000048");
        EXPECT_EQ(Find<TDVEdit>(*Prices, "edArticle")->text(), "4");
        ScanAt(*Prices, "3809990000017"); // now into the list
        EXPECT_EQ(Find<TDVEdit>(*Prices, "edArticle")->text(), "1");
    }
}

TEST(ScanWatch, KeepsEqualDigitsOfAQuickScanner)
{
    for (const int Pause : {2, 30}) { // at 30 ms it is a key that is held down
        TScanWatch Watch;
        TKeyPresses Seen;
        quint64 Time = 1000;
        for (const QChar Char : QString("3809990000246\r")) {
            QKeyEvent Key(QEvent::KeyPress, Char.unicode(), {}, Char, Char == '9');
            Key.setTimestamp(Time += Pause);
            Seen = Watch.See(Key);
        }
        EXPECT_EQ(Seen.size(), Pause == 2 ? 14 : 9);
    }
}
