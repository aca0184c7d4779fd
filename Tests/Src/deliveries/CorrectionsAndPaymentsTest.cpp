#include "Src/deliveries/corrections/DeliveryCorrectionEdit.h"
#include "Src/deliveries/corrections/DeliveryCorrectionInvoice.h"
#include "Src/deliveries/corrections/DeliveryCorrectionParamsDlg.h"
#include "Src/deliveries/Deliveries.h"
#include "Src/deliveries/payments/PaymentForm.h"
#include "Src/deliveries/payments/SupplierPayments.h"
#include "Src/deliveries/payments/ValueDocumentDlg.h"
#include "Tests/Src/deliveries/Goods.h"
#include "Tests/Src/deliveries/Windows.h"

using testing::HasSubstr;

namespace {

// A supplier with a single delivery: two packs of tablets and three syrups, at 12 each.
class Owed : public TGoodsTest {
protected:
    static constexpr int Herbalist = 5;

    Owed()
    {
        Head(Delivery, Herbalist);
        Delivery.SetPAYMENT_DATE(N18Date().addDays(30));
        Line(Delivery, Tablets, 20, "T1");
        Line(Delivery, Syrup, 3, "S1");
        Delivery.Save();
    }

    // Opens the correction with this number, or a new one; the
    // sample has No 1. Answers whether it is stored afterwards.
    bool Correct(int No, const std::function<void(TForm& Editor, TDataSet& Rows)>& Work)
    {
        TDeliveryCorrectionInvoice Correction(dkFreeSale);
        Correction.LoadByDocumentNo(No);
        Correction.SetDELIVERY_ID(Delivery.ID());
        Answers.Do([&](TForm& Editor) {
            Work(Editor, GridRows(Editor, "dgrDeliveryItems"));
            if (Editor.ModalResult() == mrNone)
                RunAction(Editor, "acOK");
        });
        return TDeliveryCorrectionEdit(Correction).Execute();
    }

    bool CorrectCell(int No, int Row, const char* Field, const QVariant& Value)
    {
        return Correct(No, [&](TForm&, TDataSet& Rows) { EnterCell(Rows, Row, Field, Value); });
    }

    int Left(int Row) const { return Lot(Delivery.Items[Row].ID).QUANTITY_LEFT; }

    static Currency Unpaid(bool IsConsignment = false)
    {
        Currency Sum;
        for (auto Rows = OpenSupplierDocuments(Herbalist, N18Date(), N18Date(), IsConsignment);
             !Rows->IsEof(); Rows->Next())
            Sum += (*Rows)["NOT_PAID"].AsCurrency();
        return Sum;
    }

    void Credit(const QString& Amount, const QString& No = {})
    {
        TValueDocument Note(TValueDocument::EKind::CreditNote, false);
        Answers.Do([&](TForm& Form) {
            if (!No.isEmpty())
                Type(Form, {No});
            if (Form.ModalResult() == mrNone)
                RunAction(Form, "acConfirm");
        });
        ASSERT_TRUE(Note.SelectDocumentNo());
        TValueDocumentDlgForm Form(Note);
        Enter(Form, "edParty", QString::number(Herbalist));
        Enter(Form, "edAmount", Amount);
        RunAction(Form, "acOk");
    }

    static constexpr char Quantity[] = "CORRECTED_QUANTITY_VISUAL";
    TDelivery Delivery;
};

} // namespace

TEST_F(Owed, ACorrectionMadeChangedAndDeletedLeavesTheLotAsItWas)
{
    EXPECT_TRUE(Correct(2, [](TForm& Editor, TDataSet& Rows) {
        Activate(Editor);
        TypeText(Editor.focusWidget(), "-"); // the first key opens the cell
        Type(Editor, {"1/5"});
        EXPECT_TRUE(QTest::qWaitFor([&] { return !Rows.IsEditing(); }));
        EXPECT_EQ(Rows.Value(0, "CORRECTED_QUANTITY"), -15);
        EXPECT_EQ(Find<TGrid>(Editor, "dgrDeliveryItems")->CurrentField(), Quantity);
    }));
    EXPECT_EQ(Left(0), 5);
    EXPECT_EQ(Unpaid(), 60 - 18);
    EXPECT_TRUE(CorrectCell(2, 0, Quantity, "1"));
    EXPECT_EQ(Left(0), 30);
    EXPECT_EQ(Unpaid(), 60 + 12);

    AddPayment(GetMaxValue("ID", "INV_COR"), sdCorrection, dpCash, N18Date(), 12);
    Correct(2, [this](TForm& Editor, TDataSet& Rows) {
        EnterCell(Rows, 0, Quantity, "0");
        Answers.Click("OK", "Към документа има плащания");
        RunAction(Editor, "acOK");
        Answers.Click("Yes", "Да се затвори ли корекцията без тях?");
        RunAction(Editor, "acCancel");
    });
    EXPECT_EQ(Left(0), 30);
    DeletePayment(GetMaxValue("ID", "DELIVERY_PAYMENT"));

    EXPECT_FALSE(CorrectCell(2, 0, Quantity, "0"));
    EXPECT_EQ(Left(0), 20);
    EXPECT_EQ(RowsOf("INV_COR WHERE DOCUMENT_TYPE_ID = 1 AND DOCUMENT_NO > 1") + RowsOf("SESPA_INV_COR"), 0);
}

TEST_F(Owed, WhatIsTypedAfterARefusalCorrectsTheSameLot)
{
    EXPECT_TRUE(Correct(2, [this](TForm& Editor, TDataSet& Rows) {
        Activate(Editor);
        Answers.Click("OK", "не може да е отрицателно");
        for (const char* Packs : {"9", "1"}) {
            TypeText(Editor.focusWidget(), "-"); // the first key opens the cell
            Type(Editor, {Packs});
            EXPECT_TRUE(QTest::qWaitFor([&] { return !Editor.focusWidget()->inherits("QLineEdit"); }));
        }
        EXPECT_EQ(Rows.Value(0, "CORRECTED_QUANTITY"), -10);
        EXPECT_EQ(Rows.Value(1, "CORRECTED_QUANTITY"), 0);
    }));
}

// The count may last all day.
TEST_F(Owed, ALotWhoseArticleIsBeingCountedLetsGoOfTheUser)
{
    Change("UPDATE ARTICLE SET IS_INVENTORISED = 'T' WHERE ID = :ID", {{"ID", Tablets.ID()}});
    EXPECT_TRUE(Correct(2, [this](TForm&, TDataSet& Rows) {
        Answers.Click("OK", "в режим на инвентаризация");
        EnterCell(Rows, 0, Quantity, "-1");
        EnterCell(Rows, 1, Quantity, "-1");
    }));
    EXPECT_EQ(std::pair(Left(0), Left(1)), std::pair(20, 2));
}

TEST_F(Owed, AQuantityThatIsStillInItsCellIsNotGivenUpWithoutAQuestionEither)
{
    Correct(2, [this](TForm& Editor, TDataSet&) {
        Activate(Editor);
        TypeText(Editor.focusWidget(), "1"); // the first key opens the cell
        Answers.Click("No", "Да се затвори ли корекцията без тях?");
        Editor.close();
        EXPECT_EQ(Editor.ModalResult(), mrNone);
        Answers.Click("Yes");
        Editor.close();
    });
}

TEST_F(Owed, CorrectionsGoWithTheirDelivery)
{
    EXPECT_TRUE(CorrectCell(2, 0, Quantity, "-1/5"));
    TDelivery Emptied;
    Emptied.LoadByDocumentNo(Delivery.DOCUMENT_NO());
    Emptied.Items.clear();
    EXPECT_FALSE(Emptied.Save());
    EXPECT_EQ(RowsOf("INV_COR WHERE DOCUMENT_TYPE_ID = 1 AND DOCUMENT_NO > 1") + RowsOf("SESPA_INV_COR"), 0);
}

TEST_F(Owed, ATypedCorrectionIsSettledByItsRules)
{
    Sell(Delivery.Items[1].ID, 1);
    const struct {
        const char* Quantity;
        int Delta;
        int QuantityAfter;
        int DeltaAfter;
        int Worth;
        const char* Fault;
    } Steps[] = {
        {"-3", 0, 0, 0, 0, "не може да е отрицателно"}, {"-2", 0, -2, 0, -24, ""},
        {"две", 0, -2, 0, -24, "не е количество"},      {"-2", 1, -2, 0, -24, ""},
        {"0", -13, 0, -12, -36, "Покупната цена"},      {"1", -12, 0, -12, -36, ""},
    };
    TCorrectedLots Lots;
    Lots.Load(Delivery.ID(), -1);
    for (const auto& Step : Steps) {
        SCOPED_TRACE(&Step - Steps);
        Lots[1].TypedQuantity = Step.Quantity;
        Lots[1].TypedDeltaPrice = Step.Delta;
        const std::string Fault = Lots[1].Settle(dkFreeSale).toStdString();
        EXPECT_THAT(Fault, HasSubstr(Step.Fault));
        EXPECT_EQ(Fault.empty(), !*Step.Fault);
        EXPECT_EQ(Lots[1].CORRECTED_QUANTITY, Step.QuantityAfter);
        EXPECT_EQ(Lots[1].DELTA_PRICE, Step.DeltaAfter);
        EXPECT_EQ(Lots[1].TotalDeltaPrice(), Step.Worth);
    }
}

TEST_F(Owed, ACorrectionIsRefusedWholeWhenALotWasSoldMeanwhile)
{
    EXPECT_FALSE(Correct(2, [&](TForm& Editor, TDataSet&) {
        Answers.Click("Yes");
        RunAction(Editor, "acSetToZeroQuantity");
        Sell(Delivery.Items[1].ID, 1);
        Answers.Click("OK");
        RunAction(Editor, "acOK");
        EXPECT_THAT(Answers.Last(), HasSubstr("Корекцията не е записана"));
        for (const char* Answer : {"No", "Yes"}) {
            EXPECT_EQ(Editor.ModalResult(), mrNone) << "what was typed is given up only by the user's word";
            Answers.Click(Answer);
            RunAction(Editor, "acCancel");
        }
    }));
    EXPECT_EQ(Left(0), 20);
    EXPECT_EQ(RowsOf("INV_COR WHERE DOCUMENT_TYPE_ID = 1 AND DOCUMENT_NO > 1"), 0);
}

TEST_F(Owed, ASecondEditorOfACorrectionIsRefused)
{
    EXPECT_TRUE(CorrectCell(2, 0, Quantity, "-1"));
    TDeliveryCorrectionInvoice Here(dkFreeSale), There(dkFreeSale);
    for (TDeliveryCorrectionInvoice* Each : {&Here, &There}) {
        Each->LoadByDocumentNo(2);
        Each->Lots.Load(Delivery.ID(), Each->ID());
    }
    There.Lots[1].CORRECTED_QUANTITY = -1;
    There.Save();
    Here.Lots[0].CORRECTED_QUANTITY = -2;
    EXPECT_REFUSAL(Here.Save(), "Корекцията междувременно е променена");
    EXPECT_EQ(RowsOf(QString("INV_COR_ITEM WHERE INV_COR_ID = %1").arg(Here.ID())), 2);
}

TEST_F(Owed, PricesAreCorrectedOnceAndNeverTogetherWithQuantities)
{
    EXPECT_TRUE(Correct(2, [&](TForm& Editor, TDataSet& Rows) {
        EnterCell(Rows, 0, "DELTA_PRICE", Currency(-0.5));
        EnterCell(Rows, 1, Quantity, "-1");
        Answers.Click("OK");
        RunAction(Editor, "acOK");
        EXPECT_THAT(Answers.Last(), HasSubstr("едновременно количество и цена"));
        EnterCell(Rows, 1, Quantity, "");
    }));
    EXPECT_EQ(Unpaid(), 59);
    EXPECT_EQ(Lot(Delivery.Items[0].ID).BUY_PRICE, 12);

    Answers.Click("OK");
    EXPECT_FALSE(Correct(3, [](TForm& Editor, TDataSet&) { RunAction(Editor, "acSetToZero"); }));
    EXPECT_TRUE(CorrectCell(2, 0, "DELTA_PRICE", Currency(-1)));
    EXPECT_EQ(Unpaid(), 58);
}

TEST_F(Owed, ANewPriceIsShownAsItWillBeOwed)
{
    EXPECT_TRUE(CorrectCell(2, 0, Quantity, "-1")); // takes one of the two packs off
    const Currency Before = Unpaid();
    Currency Shown;
    EXPECT_TRUE(Correct(3, [&](TForm&, TDataSet& Rows) {
        EnterCell(Rows, 0, "DELTA_PRICE", Currency(-2));
        Shown = Rows["TOTAL_DELTA_PRICE"].AsCurrency();
    }));
    EXPECT_EQ(Shown, -2);
    EXPECT_EQ(Unpaid(), Before + Shown);
}

TEST_F(Owed, WhatGoesBackIsShownAsItWillBeOwed)
{
    Change("UPDATE DELIVERY_ITEM SET BUY_PRICE = 12.3333 WHERE ID = :ID", {{"ID", Delivery.Items[1].ID}});
    const Currency Before = Unpaid();
    Currency Shown;
    EXPECT_TRUE(Correct(2, [&](TForm&, TDataSet& Rows) {
        EnterCell(Rows, 1, Quantity, "-2");
        Shown = Rows["TOTAL_DELTA_PRICE"].AsCurrency();
    }));
    EXPECT_EQ(Shown, Currency(-24.67));
    EXPECT_EQ(Unpaid(), Before + Shown);
}

TEST_F(Owed, NothingIsLeftOfAPriceThatIsCorrectedToZero)
{
    Change("UPDATE DELIVERY_ITEM SET BUY_PRICE = 12.3333 WHERE ID = :ID", {{"ID", Delivery.Items[1].ID}});
    EXPECT_TRUE(Correct(2, [&](TForm& Editor, TDataSet& Rows) {
        Answers.Click("Yes");
        RunAction(Editor, "acSetToZero");
        EnterCell(Rows, 1, "DELTA_PRICE", Rows.Value(1, "DELTA_PRICE")); // is no negative price
        EXPECT_EQ(Rows.Value(1, "TOTAL_DELTA_PRICE"), Currency(-37));
    }));
    EXPECT_EQ(Unpaid(), 60 - 24 - 37);
}

TEST_F(Owed, ACorrectionNeedsADeliveryOfItsOwnKind)
{
    TDeliveryCorrectionInvoice ForFund(dkNZOK), Free(dkFreeSale);
    for (TDeliveryCorrectionInvoice* Correction : {&ForFund, &Free}) {
        TDeliveryCorrectionInvoiceParamsDlgForm Form(*Correction);
        Type(Form, {QString::number(Delivery.DOCUMENT_NO())});
        if (Correction == &ForFund)
            Answers.Click("OK");
        RunAction(Form, "acOk");
    }
    EXPECT_THAT(Answers.Last(), HasSubstr("Изберете доставка!"));
    EXPECT_EQ(Free.DELIVERY_ID(), Delivery.ID());
}

TEST_F(Owed, TwoQuickClicksPayOnlyWhatWasTyped)
{
    TPaymentForm Form({Herbalist, N18Date(), N18Date()}, false);
    Form.show();
    Enter(Form, "edPayAmount", "45");
    RenewActions();
    const QPushButton& Pay = *ButtonOf(*Find<TAction>(Form, "acPay"));
    for (int Click = 0; Click < 2; ++Click)
        QTest::mouseClick(Form.windowHandle(), Qt::LeftButton, {}, Pay.mapTo(&Form, Pay.rect().center()));
    EXPECT_EQ(Unpaid(), 15);
}

TEST_F(Owed, PaymentsAndACreditNoteChangeTheUnpaidSumByTheRightSign)
{
    Credit("50");
    EXPECT_EQ(Unpaid(), 10);
    EXPECT_EQ(Unpaid(true), 0);

    TPaymentForm Form({Herbalist, N18Date(), N18Date()}, false);
    const auto Pay = [&](const char* Amount, const char* Refusal = nullptr) {
        Enter(Form, "edPayAmount", Amount);
        if (Refusal)
            Answers.Click("OK");
        RunAction(Form, "acPay");
        if (Refusal) {
            EXPECT_THAT(Answers.Last(), HasSubstr(Refusal));
        }
    };
    Pay("-5", "Невалидна сума");
    Pay("45");
    EXPECT_EQ(Unpaid(), -35);
    EXPECT_TRUE(Delivery.HasPayments());
    EnterCell(GridRows(Form, "dgrPayments"), 0, "PAYMENT_TYPE_ID", 2);
    EXPECT_EQ(There("SELECT PAYMENT_TYPE_ID FROM DELIVERY_PAYMENT WHERE AMOUNT = 45"), 2);

    GridRows(Form, "dgrDocuments").Next();
    EXPECT_EQ(Find<TDVEdit>(Form, "edPayAmount")->Value().toDouble(), -50);
    Pay("20", "Невалидна сума");
    Pay("-20");
    EXPECT_EQ(Unpaid(), -15);
    Find<TDVObjectDateTimePicker>(Form, "dtpPayDate")->SetValue(N18Now().addDays(-1));
    Pay("-1", "по-ранна от датата на фактурата");

    Answers.Do([](TForm& Dialog) {
        Find<QComboBox>(Dialog, "PaymentTypeID")->setCurrentIndex(1);
        RunAction(Dialog, "acConfirm");
    });
    RunAction(Form, "acChangePaymentType");
    EXPECT_EQ(GridRows(Form, "dgrDocuments")["DEL_PAYMENT_TYPE_ID"].AsInteger(), 2);
    EXPECT_REFUSAL(CheckHasNoPayments(GetMaxValue("ID", "SUPPLIER_INV_COR"), sdCreditNote),
                   "Към документа има плащания");

    Find<TGrid>(Form, "dgrDocuments")->SortBy("NOT_PAID desc");
    Answers.Click("Yes");
    RunAction(Form, "acDelete");
    EXPECT_EQ(Unpaid(), -35);
    Credit("0", "1");
    EXPECT_EQ(Unpaid(), 15);
    EXPECT_EQ(RowsOf("SUPPLIER_INV_COR"), 0);
}

TEST_F(Owed, AnInvoiceThatAnotherWorkstationHasPaidIsntPaidAgain)
{
    TPaymentForm Here({Herbalist, N18Date(), N18Date()}, false),
        There({Herbalist, N18Date(), N18Date()}, false);
    RunAction(There, "acPay");
    Answers.Click("OK");
    RunAction(Here, "acPay");
    EXPECT_THAT(Answers.Last(), HasSubstr("Нищо не е записано"));
    EXPECT_EQ(RowsOf("DELIVERY_PAYMENT WHERE AMOUNT = 60"), 1);
}

TEST_F(Owed, ACompensationNeedsAProducerAndAnAmountAndIsPaidApartFromSuppliers)
{
    const QString Producer = GetQueryValue("SELECT NAME FROM PRODUCER WHERE ID = 2").toString();
    Answers.Click("acConfirm");
    Answers.Do([&](TForm& Form) {
        Answers.Click("OK");
        RunAction(Form, "acOk");
        EXPECT_THAT(Answers.Last(), HasSubstr("Не е избран производител!"));
        Enter(Form, "edParty", Producer.left(6).toLower());
        Answers.Click("OK");
        RunAction(Form, "acOk");
        EXPECT_THAT(Answers.Last(), HasSubstr("Невалидна сума"));
        Enter(Form, "edAmount", "7,5");
        RunAction(Form, "acOk");
    });
    EnterProducerCompensation();
    EXPECT_EQ(
        RowsOf("PRODUCER_COMPENSATION WHERE PRODUCER_ID = 2 AND AMOUNT = 7.5 AND END_DATE = CURRENT_DATE"),
        1);
    EXPECT_EQ(Unpaid(), 60);

    Answers.Do([](TForm& Form) {
        Find<QCheckBox>(Form, "cbCompensations")->setChecked(true);
        RunAction(Form, "acOk");
    });
    TPaymentForm Form(TPaymentParamsForm(false).Execute().value(), false);
    TDataSet& Documents = GridRows(Form, "dgrDocuments");
    ASSERT_EQ(Documents.RowCount(), 1);
    EXPECT_EQ(Documents["NOT_PAID"].AsCurrency(), Currency(-7.5));
    RunAction(Form, "acPay");
    EXPECT_EQ(Documents["NOT_PAID"].AsCurrency(), 0);
    EXPECT_REFUSAL(CheckHasNoPayments(GetMaxValue("ID", "PRODUCER_COMPENSATION"), sdCompensation),
                   "Към документа има плащания");
}
