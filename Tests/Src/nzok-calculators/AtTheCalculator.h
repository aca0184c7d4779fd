#pragma once

#include "Src/core/N18Mode.h"
#include "Src/counter/closing/Placard.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/nzok-calculators/PrescriptionCalcForm.h"
#include "Src/nzok-calculators/PrescriptionPriceCalcDlgForm.h"
#include "Tests/Peers/desk/CashDesk.h"
#include "Tests/Src/nzok-prescriptions/OwnMedicines.h"
#include "Tests/Support/Windows.h"

#include <QScopedValueRollback>
#include <QTest>

#include <gmock/gmock-matchers.h>

using testing::ElementsAre;
using testing::HasSubstr;

// A workstation under Ordinance N-18 and two medicines:
//
//     Tablets  30 in a pack at 12.50, of which the fund pays 8.00; two packs in the fund's store
//     Syrup    a bottle at 6.00, of which the fund pays 3.00
class Calculators : public TOwnMedicinesTest, protected TAtTheKeyboard {
protected:
    Calculators()
    {
        General.SetSALE_DISCOUNT_METHOD(1);
        General.SetPRESCR_DEF_PRICE_FROM_DELS(false);
        AppOptions->SetShowPrescriptionNoOnConfirm(false);
        for (const auto& [ID, Code] : {std::pair(Tablets, "ZT001"), {Syrup, "ZS001"}})
            SetFundData(ID, QString("NZOK_CODE = '%1'").arg(Code));
    }

    template <typename TWindow>
    bool Calculate(const std::function<void(TForm& Window)>& Work)
    {
        EXPECT_TRUE(CheckN18DeviceBeforeSale());
        Answers.Do(Work);
        return TWindow().Execute();
    }

    static void Enter(const QStringList& Texts)
    {
        for (const QString& Text : Texts)
            Scan(Text);
    }
    // Runs Work, which brings up a message for each reply. Answers the texts of the messages.
    std::string Told(const std::function<void()>& Work, const QList<int>& Replies = {mrOk})
    {
        QWidget* Window = QApplication::activeModalWidget();
        const qsizetype Before = Answers.Seen().size();
        for (const int Reply : Replies)
            Answers.CloseWith(Reply);
        Work();
        if (Window->isVisible()) {
            Window->activateWindow();
            EXPECT_TRUE(QTest::qWaitForWindowActive(Window));
        }
        return Answers.Seen().mid(Before).join('\n').toStdString();
    }
    static Currency Sum(QWidget& Window, const char* Field)
    {
        return Currency::FromString(Find<QLineEdit>(Window, Field)->text());
    }
    static bool ShowsTotal(QWidget& Window, const char* Total)
    {
        return Find<QLabel>(Window, "lblTotal")->text().endsWith(' ' + MoneyText(Leva(Total)));
    }

    int NewSales() { return RowsOf(QString("SALE WHERE ID > %1").arg(LastOldSale)); }
    static auto LastPrescription() { return LoadPrescription(GetMaxValue("ID", "SALE")); }

    const QScopedValueRollback<bool> Mode{N18Mode, true};
    TCashDesk Desk;
    const int Tablets = NewMedicine("12.50", "8", 30);
    const int TabletsLot = NewLot(Tablets, {.Units = 60});
    const int Syrup = StockedMedicine("6", "3");
    const int LastOldSale = GetMaxValue("ID", "SALE");
};
