#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVExpiryDateEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Library/Controls/DVObjectSource.h"
#include "Library/Controls/ValueControls.h"
#include "Platform/values/Currency.h"
#include "Platform/values/Published.h"
#include "Tests/Support/Keys.h"

#include <QTabBar>
#include <QTabWidget>
#include <QTest>

#include <gtest/gtest.h>

class TLot : public TPublishedObject {
    Q_OBJECT
    Q_PROPERTY(Currency TOTAL READ TOTAL)
    PUBLISHED(QString, NAME, "Аспирин")
    PUBLISHED(Currency, PRICE, 2)
    PUBLISHED(int, COUNT, 3)
    PUBLISHED(int, KIND, 20)
    PUBLISHED(bool, ACTIVE, true)
    PUBLISHED(QDate, SINCE)

public:
    Currency TOTAL() const { return PRICE() * COUNT(); }
};

class TLotForm : public TForm {
    Q_OBJECT

public:
    CONTROL(TDVObjectEdit, edName, "NAME");
    CONTROL(TDVObjectEdit, edPrice, "PRICE", "0.00", NotNegative);
    CONTROL(TDVObjectEdit, edCount, "COUNT");
    CONTROL(TDVObjectComboBox, cbKind, "KIND",
            TKeyItems{{"Свободни", 10}, {"НЗОК", 20}, {"Консигнация", 30}});
    CONTROL(TDVObjectCheckBox, cbActive, "Активна", "ACTIVE");
    CONTROL(TDVObjectRadioGroup, rgCount, "Брой", "COUNT", {"няма", "един", "два", "три"});
    CONTROL(TDVObjectDateTimePicker, dtSince, "SINCE");
    CONTROL(TDVObjectLabel, laSince, "SINCE");
    CONTROL(TDVObjectLabel, laTotal, "TOTAL", "0.00");
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

    explicit TLotForm(TLot& Lot) : TForm("Партида")
    {
        Lay({{"Стока:", edName},
             {"Цена:", edPrice, "лв."},
             {"Брой:", edCount},
             {"Вид:", cbKind},
             {cbActive},
             {rgCount},
             {"От:", dtSince, laSince},
             {"Общо:", laTotal},
             {acConfirm, acCancel}});
        BindControls(*this, &Lot);
    }

private:
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
};

class BoundControls : public testing::Test {
protected:
    BoundControls()
    {
        ShowFailure = [this](const EError& Error) { Said += Error.Message(); };
        Form.show();
        Form.activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&Form));
    }

    TLot Lot;
    TLotForm Form{Lot};
    QStringList Said;
};

TEST_F(BoundControls, WriteOnLeavingAndShowWhatFollows)
{
    EXPECT_EQ(Form.edPrice->text(), "2,00");
    EXPECT_EQ(Form.laTotal->text(), "6,00");
    EnterText(Form.edPrice, "3*1,5+1");
    EXPECT_EQ(Lot.PRICE(), Currency(2));
    QTest::keyClick(Form.edPrice, Qt::Key_Return);
    EXPECT_EQ(Lot.PRICE(), Currency(5.5));
    EXPECT_EQ(Form.edPrice->text(), "5,50");
    EXPECT_EQ(Form.laTotal->text(), "16,50");
    EXPECT_TRUE(Form.edCount->hasFocus());
    QTest::keyClick(Form.edCount, Qt::Key_Return, Qt::ShiftModifier);
    EXPECT_TRUE(Form.edPrice->hasFocus());

    EXPECT_EQ(Form.cbKind->currentText(), "НЗОК");
    Form.cbKind->setFocus();
    QTest::keyClick(Form.cbKind, Qt::Key_Down);
    QTest::keyClick(Form.cbKind, Qt::Key_Return);
    EXPECT_EQ(Lot.KIND(), 30);
    QTest::keyClick(Form.cbActive, Qt::Key_Space);
    EXPECT_FALSE(Lot.ACTIVE());
    EXPECT_TRUE(Said.isEmpty());
}

TEST_F(BoundControls, WhatIsTypedTakesThePlaceOfAValueThatEscHasBroughtBack)
{
    Form.edPrice->setFocus();
    QTest::keyClicks(Form.edPrice, "75");
    Form.edPrice->SetValue(7.21);
    QTest::keyClicks(Form.edPrice, "8");
    Form.edName->setFocus();
    EXPECT_EQ(Lot.PRICE(), Currency(8));

    TDVExpiryDateEdit Expiry;
    Expiry.setParent(&Form);
    Expiry.show();
    Expiry.setFocus();
    QTest::keyClicks(&Expiry, "1328");
    Expiry.SetValue({});
    QTest::keyClicks(&Expiry, "1228");
    EXPECT_TRUE(Expiry.CommitEntry());
    EXPECT_EQ(Expiry.Value(), QDate(2028, 12, 31));
    EXPECT_EQ(FindControlByDataProperty(Form, "TOTAL"), nullptr) << "nobody types into a label";
}

TEST_F(BoundControls, TheFormerTextCountsAgainWhereARefusalHasLeftAnother)
{
    int Packs = 3;
    Form.edCount->OnValueChanged = [&](const QVariant&, const QVariant& Typed) {
        Packs = Typed.toInt();
        if (Packs < 100)
            return;
        Form.edCount->SetValue(Packs = 1);
        throw EError("Няма толкова.");
    };
    EnterText(Form.edCount, "300");
    EXPECT_FALSE(Form.edCount->CommitEntry());
    EXPECT_EQ(Form.edCount->text(), "1");
    QTest::keyClicks(Form.edCount, "3");
    EXPECT_TRUE(Form.edCount->CommitEntry());
    EXPECT_EQ(Packs, 3);
    EXPECT_EQ(Lot.COUNT(), 3);
}

TEST_F(BoundControls, TwoThatAreWrongDoNotPassTheFocusToEachOther)
{
    EnterText(Form.edCount, "много");
    QLineEdit Other; // another window in front doesn't count as leaving the field
    Other.show();
    Other.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Other));
    Form.edPrice->setFocus();
    Form.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Form));
    EnterText(Form.edPrice, "скъпо");
    Form.edCount->setFocus();
    EXPECT_TRUE(Form.edPrice->hasFocus());
    EXPECT_EQ(Said.size(), 1);
}

TEST_F(BoundControls, KeepTheUserWhereAValueIsRefused)
{
    EnterText(Form.edCount, "много");
    Form.edName->setFocus();
    EXPECT_TRUE(Form.edCount->hasFocus());
    EXPECT_EQ(Form.edCount->text(), "много");
    EXPECT_EQ(Form.edCount->selectedText(), "много");
    EXPECT_EQ(Lot.COUNT(), 3);
    ASSERT_EQ(Said.size(), 1);

    Form.edCount->OnValueChanged = [](const QVariant& Old, const QVariant& New) {
        if (New.toInt() > Old.toInt())
            throw EError("Няма толкова.");
    };
    EnterText(Form.edCount, "4");
    Form.acConfirm->Execute(); // takes over the text that is being typed
    EXPECT_TRUE(Form.isVisible());
    EXPECT_EQ(Said.last(), "Няма толкова.");
    EXPECT_EQ(Lot.COUNT(), 3);
    EXPECT_EQ(Form.edCount->text(), "4");
    EnterText(Form.edCount, "2");
    Form.acConfirm->Execute();
    EXPECT_EQ(Lot.COUNT(), 2);
    EXPECT_EQ(Form.ModalResult(), mrOk);
}

TEST_F(BoundControls, KeepTheirPageWhereAValueIsRefused)
{
    struct TSheets : TForm {
        TSheets() : TForm("Стока") {}
        using TForm::Lay;
    } Window;
    auto* Count = new TDVObjectEdit("COUNT");
    auto* Name = new TDVObjectEdit("NAME");
    auto* Sheets = static_cast<QTabWidget*>(Pages({{"Брой", {{Count}}}, {"Име", {{Name}}}}));
    Window.Lay({{Sheets}});
    BindControls(Window, &Lot);
    Window.show();
    Window.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Window));
    Count->setFocus();
    const auto Click = [&](int Page) {
        QTest::mouseClick(Sheets->tabBar(), Qt::LeftButton, {}, Sheets->tabBar()->tabRect(Page).center());
        return Sheets->currentIndex();
    };
    EnterText(Count, "много");
    EXPECT_EQ(Click(1), 0);
    EXPECT_TRUE(Count->hasFocus());
    EXPECT_EQ(Said.size(), 1);
    EnterText(Count, "5");
    EXPECT_EQ(Click(1), 1);
    EXPECT_EQ(Lot.COUNT(), 5);
}

TEST_F(BoundControls, AreRedOnlyWhileTheirTextIsWrong)
{
    const auto Colour = [this] { return Form.edName->palette().color(QPalette::Base); };
    Form.edCount->setFocus();
    const QColor Plain = Colour();
    Form.edName->MarkWrong(true);
    const QColor Red = Colour();
    EXPECT_NE(Red, Plain);
    Form.edName->setFocus();
    EXPECT_NE(Colour(), Red);
    Form.edCount->setFocus();
    EXPECT_EQ(Colour(), Red);
    Form.edName->setFocus();
    Form.edName->MarkWrong(false);
    Form.edCount->setFocus();
    EXPECT_EQ(Colour(), Plain);
}

TEST_F(BoundControls, ShowNoDateAsBlankAndBeginWithToday)
{
    const QDate Today = QDate::currentDate();
    EXPECT_EQ(Form.dtSince->text().trimmed(), "");
    Form.dtSince->setFocus(Qt::TabFocusReason);
    QTest::keyClick(Form.dtSince, Qt::Key_Tab);
    EXPECT_TRUE(Lot.SINCE().isNull());

    Form.dtSince->setFocus(Qt::TabFocusReason);
    QTest::keyClicks(Form.dtSince, "05");
    QTest::keyClick(Form.dtSince, Qt::Key_Tab);
    EXPECT_EQ(Lot.SINCE(), QDate(Today.year(), Today.month(), 5));
    Lot.SetSINCE(QDate(1991, 3, 31));
    RefreshBoundControls(Form);
    EXPECT_EQ(Form.dtSince->text(), "31.03.1991");
    EXPECT_EQ(Form.laSince->text(), "31.03.1991");
    for (const int Place : {3, 25, 50, 70}) {
        QTest::mouseClick(Form.dtSince->findChild<QLineEdit*>(), Qt::LeftButton, {}, {Place, 8});
        QTest::keyClicks(Form.dtSince, "20042001");
        EXPECT_EQ(Lot.SINCE(), QDate(2001, 4, 20))
            << "typed after a click into the day, the month or the year, or behind it";
        Lot.SetSINCE(QDate(1991, 3, 31));
        RefreshBoundControls(Form);
        Form.edName->setFocus();
    }
    Lot.SetSINCE({});
    RefreshBoundControls(Form);
    EXPECT_EQ(Form.dtSince->text().trimmed(), "");
}

TEST_F(BoundControls, TakeADateHoweverItIsTyped)
{
    for (const auto& [Before, Typed, After] : {
             std::tuple{QDate(2026, 12, 1), "05.11.2026", QDate(2026, 11, 5)},
             {QDate(2026, 12, 1), "05112026", QDate(2026, 11, 5)},
             {QDate(2026, 12, 26), "5.1.26", QDate(2026, 1, 5)},
             {QDate(2025, 12, 26), "1/2", QDate(2025, 2, 1)},
             {QDate(2026, 12, 26), "051185", QDate(1985, 11, 5)},
             {QDate(2025, 2, 28), "31.03.2026", QDate(2026, 3, 31)},
             {QDate(2025, 2, 28), "311220255", QDate(2025, 12, 31)},
             {QDate(2026, 4, 30), "31.1", QDate(2026, 1, 31)},
             {QDate(2025, 1, 31), "29.02.2024", QDate(2024, 2, 29)},
             {QDate(2026, 1, 31), "30.2", QDate(2026, 2, 28)},
         }) {
        Lot.SetSINCE(Before);
        RefreshBoundControls(Form);
        Form.edName->setFocus();
        Form.dtSince->setFocus(Qt::BacktabFocusReason);
        QTest::keyClicks(Form.dtSince, Typed);
        QTest::keyClick(Form.dtSince, Before.month() == 12 ? Qt::Key_Return : Qt::Key_Tab);
        EXPECT_FALSE(Form.dtSince->hasFocus());
        EXPECT_EQ(Lot.SINCE(), After) << Typed;
    }
}

TEST_F(BoundControls, TakeADateThatIsCorrectedBehindAClickBeforeItIsLeft)
{
    const auto Correct = [this](const char* Mistyped, int Place, const char* Typed) {
        Lot.SetSINCE(QDate(2026, 12, 29));
        RefreshBoundControls(Form);
        Form.edName->setFocus();
        Form.dtSince->setFocus(Qt::TabFocusReason);
        QTest::keyClicks(Form.dtSince, Mistyped);
        QTest::mouseClick(Form.dtSince->findChild<QLineEdit*>(), Qt::LeftButton, {}, {Place, 8});
        QTest::keyClicks(Form.dtSince, Typed);
        QTest::keyClick(Form.dtSince, Qt::Key_Tab);
        return Lot.SINCE();
    };
    for (const char* Mistyped : {"15.11", "15.11.2026", "15.13.2026", "15.11.2206", "15.11.202"})
        for (const int Place : {3, 25, 50, 70})
            EXPECT_EQ(Correct(Mistyped, Place, "20.12.2026"), QDate(2026, 12, 20))
                << Mistyped << " at " << Place;
    EXPECT_EQ(Correct("15.13.2026", 25, "11"), QDate(2026, 11, 15)) << "only the month";
}

TEST_F(BoundControls, KeepTheLastDateWhereAnImpossibleOneIsTyped)
{
    Lot.SetSINCE(QDate(2026, 12, 29));
    RefreshBoundControls(Form);
    for (const int Place : {3, 25, 50, 70}) {
        Form.dtSince->setFocus(Qt::TabFocusReason);
        QTest::keyClicks(Form.dtSince, "15.01.2206");
        QTest::mouseClick(Form.dtSince->findChild<QLineEdit*>(), Qt::LeftButton, {}, {Place, 8});
        Form.edName->setFocus();
        EXPECT_EQ(Said.takeLast(), "Няма такава дата: 15.01.2206.");
        EXPECT_EQ(Form.dtSince->text(), "29.12.2026");
        EXPECT_EQ(Lot.SINCE(), QDate(2026, 12, 29)) << "at " << Place;
    }
}

TEST_F(BoundControls, TakeADayWithoutItsYearForTheOneJustGoneUnlessTheyLookAhead)
{
    const QDate Today = QDate::currentDate(), Far = Today.addDays(310), Near = Today.addDays(200),
                Soon = Today.addDays(100), Later(Today.year() + 1, 11, 30);
    for (const auto& [Year, Day, LooksAhead, After] :
         {std::tuple{Today.year(), Far, false, Far.addYears(-1)},
          {Far.year(), Far, true, Far},
          {Far.year() + 2, Far.addYears(2), true, Far.addYears(2)},
          {Soon.year(), Soon, false, Soon},
          {Later.year(), Later, false, Later}}) {
        Lot.SetSINCE(QDate(Year, 1, 1)); // the date that stands in the field
        RefreshBoundControls(Form);
        Form.edName->setFocus();
        Form.dtSince->LooksAhead = LooksAhead;
        Form.dtSince->setFocus(Qt::TabFocusReason);
        QTest::keyClicks(Form.dtSince, Day.toString("dd.MM"));
        QTest::keyClick(Form.dtSince, Qt::Key_Tab);
        EXPECT_EQ(Lot.SINCE(), After);
        if (LooksAhead)
            continue;

        Form.dtSince->setFocus(Qt::TabFocusReason);
        QTest::keyClicks(Form.dtSince, "02.01");
        QTest::keyClick(Form.dtSince, Qt::Key_Tab);
        EXPECT_EQ(Lot.SINCE(), QDate(Year, 1, 2)) << "the year that was there, not the one that was found";
    }

    const QDate NewYear(Today.year(), 1, 1);
    Lot.SetSINCE(NewYear);
    RefreshBoundControls(Form);
    TDVObjectDateTimePicker End;
    End.setParent(&Form);
    End.show();
    End.SetValue(NewYear.startOfDay());
    End.PeriodStart = Form.dtSince;
    const auto TypeInto = [](TDVObjectDateTimePicker& Picker, QDate Before, const QString& Day) {
        Picker.setDate(Before);
        Picker.setFocus(Qt::MouseFocusReason);
        Picker.findChild<QLineEdit*>()->setCursorPosition(4); // a click into the month
        QTest::keyClicks(&Picker, Day);
        QTest::keyClick(&Picker, Qt::Key_Tab);
    };
    TypeInto(*Form.dtSince, NewYear, "01.01");
    TypeInto(End, NewYear.addDays(-300), "31.12");
    EXPECT_EQ(Lot.SINCE(), NewYear.addYears(-1)) << "the whole of the last year";
    TypeInto(End, NewYear, "02.01");
    EXPECT_EQ(Lot.SINCE(), NewYear) << "the first days of this one";

    for (TDVObjectDateTimePicker* Picker : {&End, Form.dtSince}) {
        Picker->setFocus(Qt::TabFocusReason);
        QTest::keyClicks(Picker, Near.toString("dd.MM"));
        QTest::keyClick(Picker, Qt::Key_Tab);
    }
    EXPECT_EQ(End.date(), Near.addYears(Today.year() - Near.year())) << "a year that is still under way";
    EXPECT_EQ(Lot.SINCE(), Near.addYears(-1)) << "in January the last quarter begins on 01.10";

    End.LooksAhead = true;
    for (const int Days : {-20, 3, 100}) {
        End.SetValue(Today.addMonths(11).startOfDay());
        End.setFocus(Qt::TabFocusReason);
        QTest::keyClicks(&End, Today.addDays(Days).toString("dd.MM"));
        QTest::keyClick(&End, Qt::Key_Tab);
        EXPECT_EQ(End.date(), Today.addDays(Days)) << "until which debts fall due";
    }
}

// In late December these lie in two years.
TEST_F(BoundControls, ThatLookAheadTakeTheDayToComeAtTheTurnOfTheYear)
{
    const QDate Today = QDate::currentDate(), Soon = Today.addDays(2), Later = Today.addDays(22);
    Form.dtSince->LooksAhead = true;
    const QDate NextYear(Today.year() + 1, 1, 2);
    for (const auto& [Before, After] : {std::pair(Later, Soon),
                                        {Soon, Later},
                                        {Today, Later},
                                        {Soon, Today.addMonths(3)},
                                        {NextYear.addMonths(11), NextYear}}) {
        Lot.SetSINCE(Before);
        RefreshBoundControls(Form);
        Form.dtSince->setFocus(Qt::TabFocusReason);
        QTest::keyClicks(Form.dtSince, After.toString("dd.MM"));
        Form.edName->setFocus();
        EXPECT_EQ(Lot.SINCE(), After);
    }
}

TEST_F(BoundControls, TakeNoDateOfBirthForOneToCome)
{
    Form.dtSince->YearsAhead = 0;
    Form.dtSince->setFocus(Qt::TabFocusReason);
    QTest::keyClicks(Form.dtSince, "3.5.40");
    Form.edName->setFocus();
    EXPECT_EQ(Lot.SINCE(), QDate(1940, 5, 3));
}

TEST_F(BoundControls, LeadThroughADateByArrows)
{
    const std::map<QChar, int> Keys{{'>', Qt::Key_Right}, {'<', Qt::Key_Backspace}};
    for (const auto& [Typed, After] : {
             std::pair{"05>11>2025", QDate(2025, 11, 5)}, // two digits have led on before the arrow
             {"5>11", QDate(2026, 11, 5)},
             {"1>1>2025", QDate(2025, 1, 1)},
             {"05>>2025", QDate(2025, 12, 5)},
             {">11>2025", QDate(2025, 11, 26)},
             {">>25", QDate(2025, 12, 26)},
             {"32<1", QDate(2026, 12, 31)},
             {"05.13<1.2025", QDate(2025, 11, 5)},
             {"05.11.2025<4", QDate(2024, 11, 5)},
         }) {
        Lot.SetSINCE(QDate(2026, 12, 26));
        RefreshBoundControls(Form);
        Form.edName->setFocus();
        Form.dtSince->setFocus(Qt::BacktabFocusReason);
        for (const QChar Char : QString(Typed))
            if (const auto Key = Keys.find(Char); Key != Keys.end())
                QTest::keyClick(Form.dtSince, Qt::Key(Key->second));
            else
                QTest::keyClick(Form.dtSince, Char.toLatin1());
        QTest::keyClick(Form.dtSince, Qt::Key_Tab);
        EXPECT_EQ(Lot.SINCE(), After) << Typed;
    }
    EXPECT_EQ(Said, QStringList());
}

TEST_F(BoundControls, RefuseADateThatThereIsnt)
{
    const QDate Before(2026, 12, 26);
    for (const char* Typed : {"32.11.2026", "05.13.2026", "00112026", "45.11.2026", "27.11.2712"}) {
        Lot.SetSINCE(Before);
        RefreshBoundControls(Form);
        Form.dtSince->setFocus(Qt::BacktabFocusReason);
        QTest::keyClicks(Form.dtSince, Typed);
        QTest::keyClick(Form.dtSince, Qt::Key_Return);
        EXPECT_TRUE(Form.dtSince->hasFocus());
        EXPECT_EQ(Lot.SINCE(), Before) << Typed;
        EXPECT_EQ(Said.size(), 1);
        Said.clear();
        QTest::keyClicks(Form.dtSince, "051126");
        QTest::keyClick(Form.dtSince, Qt::Key_Tab);
        EXPECT_EQ(Lot.SINCE(), QDate(2026, 11, 5));
    }
}

TEST_F(BoundControls, MoveOnFromARadioButton)
{
    QAbstractButton* Chosen = Form.rgCount->findChildren<QAbstractButton*>()[Lot.COUNT()];
    Chosen->setFocus();
    QTest::keyClick(Chosen, Qt::Key_Up);
    EXPECT_EQ(Lot.COUNT(), 2);
    QTest::keyClick(Form.focusWidget(), Qt::Key_Return);
    EXPECT_TRUE(Form.dtSince->hasFocus());
}

TEST_F(BoundControls, NameAMistakenProperty)
{
    TDVObjectEdit Edit("PRISE");
    Edit.setObjectName("edPrise");
    try {
        Edit.SetDataObject(&Lot);
        ADD_FAILURE();
    } catch (const EConvertError& Error) {
        EXPECT_EQ(Error.Message(), "Control: edPrise [Class TLot does not define a property named: PRISE!]");
    }
}

TEST(ObjectSource, ShowsOneObjectInManyControls)
{
    TLot Lot, Other;
    TDVObjectSource Source;
    TDVObjectNumber Count, Same;
    TDVObjectCombo Kind;
    Kind.AddKeyItem("Свободни", 10);
    Kind.AddKeyItem("НЗОК", 20);
    Count.SetObjectProperty("COUNT");
    Same.SetObjectProperty("COUNT");
    Kind.SetObjectProperty("KIND");
    int Changes = 0;
    Same.OnValueChanged = [&](const QVariant&, const QVariant&) { ++Changes; };
    for (auto* Control : {&Count, &Same})
        Control->SetObjectSource(&Source);
    Kind.SetObjectSource(&Source);
    Source.SetDataObject(&Lot);
    EXPECT_EQ(Same.text(), "3");
    EXPECT_EQ(Kind.currentText(), "НЗОК");
    EXPECT_EQ(Changes, 0); // showing another object isn't a change
    Count.SetValue(8);
    EXPECT_EQ(Lot.COUNT(), 8);
    EXPECT_EQ(Same.text(), "8");
    EXPECT_EQ(Changes, 1);
    Other.SetKIND(10);
    Source.SetDataObject(&Other);
    EXPECT_EQ(Kind.KeyValue(), 10);
    EXPECT_EQ(Lot.KIND(), 20);
    Count.SetValue({}); // a property that can't be null gets 0
    EXPECT_EQ(Other.COUNT(), 0);
}

TEST_F(BoundControls, RefuseWhatCannotBeKept)
{
    for (const auto& [Edit, Wrong] : {std::pair(Form.edPrice, "-3,50"), {Form.edName, "β-каротин"}}) {
        const QString Before = Edit->text();
        EnterText(Edit, Wrong);
        EXPECT_FALSE(Edit->CommitEntry()) << Wrong;
        EnterText(Edit, Before);
    }
    EXPECT_EQ(Said.filter("„β“").size(), 1);
    EXPECT_FALSE(Lot.IsModified());
}

TEST(NumberRange, NamesTheLimitsThatItHas)
{
    const std::pair<TNumberRange, const char*> Cases[] = {
        {{.Min = 1}, "Въведете число, не по-малко от 1."},
        {{.Max = 9999999.99}, "Въведете число, не по-голямо от 9999999,99."},
        {{1, 255}, "Въведете число от 1 до 255."}};
    for (const auto& [Range, Told] : Cases)
        try {
            Range.Demand(Range.Min == 1 ? 0 : 5305299569);
            ADD_FAILURE() << Told;
        } catch (const EConvertError& Error) {
            EXPECT_EQ(Error.Message(), Told);
        }
}

TEST_F(BoundControls, ChangeNothingWhenTheUserPassesThrough)
{
    TDVNumber Number;
    Number.setParent(&Form);
    Number.show();
    Number.SetValue(1.234);
    for (int Step = 0; Step < 30; ++Step)
        QTest::keyClick(Form.focusWidget(), Qt::Key_Tab);
    Number.setFocus();
    Form.edName->setFocus();
    EXPECT_EQ(Number.Value(), 1.234);
    EXPECT_FALSE(Lot.SINCE().isValid());
}

TEST_F(BoundControls, AnExpiryDateStaysRefusedUntilEscTakesItBack)
{
    TDVExpiryDateEdit Edit;
    Edit.setParent(&Form);
    Edit.show();
    Edit.SetValue(QDate(2030, 5, 31));
    Edit.OnValueChanged = [](const QVariant&, const QVariant&) { throw EError("Изтекъл срок."); };
    EnterText(&Edit, "0120");
    EXPECT_FALSE(Edit.CommitEntry());
    EXPECT_FALSE(Edit.CommitEntry());
    QTest::keyClick(&Edit, Qt::Key_Escape);
    EXPECT_EQ(Edit.text(), "05.30");
    EXPECT_TRUE(Form.isVisible());
    QTest::keyClick(&Edit, Qt::Key_Escape);
    EXPECT_FALSE(Form.isVisible());
}

TEST(TypedText, ReadsWhatPeopleType)
{
    const struct {
        const char* Text;
        TDVEditDataType Type;
        QVariant Value;
    } Cases[] = {{"12,5", etLargeInt, 13LL},
                 {"-12,5", etLargeInt, -13LL},
                 {"  ", etString, {}},
                 {" a ", etString, " a "},
                 {"(1+2)*-3", etFloat, -9.0},
                 {"5.3.26", etDate, QDate(2026, 3, 5)},
                 {"311226", etDate, QDate(2026, 12, 31)},
                 {"31.12.1999 8:05", etDateTime, QDateTime(QDate(1999, 12, 31), QTime(8, 5))}};
    for (const auto& Case : Cases)
        EXPECT_EQ(TextToValue(Case.Text, Case.Type), Case.Value) << Case.Text;
    for (const char* Wrong : {"1+", "2(3)", "1/0", "((1)", "1.2.3"})
        EXPECT_THROW(CalcExpression(Wrong), ECalcError) << Wrong;
    EXPECT_THROW(TextToValue("31.02.2026", etDate), EConvertError);
    EXPECT_THROW(CalcExpression(QString("(").repeated(100000)), ECalcError);
}

TEST(ExpiryDate, IsTheLastDayOfItsMonth)
{
    TDVExpiryDateEdit Edit;
    QWidget Next;
    int Refusals = 0;
    ShowFailure = [&](const EError&) { ++Refusals; };
    const auto Typed = [&](const QString& Text, const QVariant& Before = {}) {
        Edit.SetValue(Before);
        Edit.setFocus();
        QApplication::sendEvent(&Edit,
                                std::make_unique<QFocusEvent>(QEvent::FocusIn, Qt::TabFocusReason).get());
        QTest::keyClicks(&Edit, Text);
        Edit.CommitEntry();
        return Edit.Value();
    };
    EXPECT_EQ(Typed("02.24"), QDate(2024, 2, 29));
    EXPECT_EQ(Typed("12.79"), QDate(2079, 12, 31));
    EXPECT_EQ(Typed("12.80"), QDate(1980, 12, 31));
    EXPECT_TRUE(Typed("13.25").isNull());
    EXPECT_TRUE(Typed("05.").isNull());
    EXPECT_TRUE(Typed("").isNull());
    EXPECT_TRUE(Typed("12.202").isNull());
    EXPECT_TRUE(Typed("12.8").isNull());
    EXPECT_TRUE(Typed("01.06.2027").isNull());
    EXPECT_TRUE(Typed("1.6.2027").isNull());
    EXPECT_EQ(Refusals, 6);
    EXPECT_EQ(Typed("12.2027"), QDate(2027, 12, 31));
    EXPECT_EQ(Edit.text(), "12.27");
    for (const char* Text : {"0128", "1.28", "1/28", "1,28", "01 28", "012028"})
        EXPECT_EQ(Typed(Text, QDate(2027, 12, 31)), QDate(2028, 1, 31)) << Text;
    ShowFailure = [](const EError&) {};
}

#include "ControlsTest.moc"
