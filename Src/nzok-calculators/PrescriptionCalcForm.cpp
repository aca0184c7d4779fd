#include "Src/nzok-calculators/PrescriptionCalcForm.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/values/Format.h"
#include "Src/core/N18Mode.h"
#include "Src/counter/blank/BlankLines.h"
#include "Src/counter/closing/Placard.h"
#include "Src/fiscal/windows/N18Messages.h"
#include "Src/nzok-calculators/CalculatorRow.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/forms/TabOrder.h"

TPrescriptionCalcForm::TPrescriptionCalcForm(QWidget* Owner)
    : TCalculatorForm("Калкулатор на рецепти", {}, Owner)
{
    setObjectName("PrescriptionCalcForm");
    FormStore.StoredProps = sfpLeft | sfpTop;
    while (FRows.size() < TPrescription::LineCount) {
        FRows << new TCalculatorRow(*this, FCalc, [this](TCalculatorRow& Row) { EraseLine(Row); });
        FRows.last()->setObjectName(QString("Line%1").arg(FRows.size()));
    }
    acClearTotal->setToolTip("Прибавя рецептата към \"рецепти всичко\" и започва следващата");
    EnableWhen({acClearTotal, acErase}, [this] { return IsEditable() && !FCalc.Lines().isEmpty(); });
    LayOut();
}

void TPrescriptionCalcForm::LayOut()
{
    auto* Whole = new QVBoxLayout(this);
    for (TCalculatorRow* Row : FRows) {
        auto* Rule = new QFrame;
        Rule->setFrameStyle(int(QFrame::HLine) | QFrame::Sunken);
        Whole->addWidget(Row);
        Whole->addWidget(Rule);
    }

    Enlarge(*edPatientTotal, 1.6);
    const int SumWidth = 9 * edPatientTotal->fontMetrics().horizontalAdvance('0');
    for (QLineEdit* Sum : {edPatientTotal, edReimbursationTotal, edPrescriptionsPatientTotal,
                           edPrescriptionsReimbursationTotal}) {
        Sum->setReadOnly(true);
        Sum->setAlignment(Qt::AlignRight);
        Sum->setFixedWidth(SumWidth);
        Sum->setFocusPolicy(Sum == edPatientTotal ? Qt::StrongFocus : Qt::ClickFocus);
    }
    FillRow(*lblUnitSalePriceTotal);
    Whole->addWidget(Panel({
        {"всичко:", edPatientTotal, "НЗОК:", edReimbursationTotal, "общо:", lblUnitSalePriceTotal},
        {"рецепти всичко:", edPrescriptionsPatientTotal, "НЗОК:", edPrescriptionsReimbursationTotal},
        {"п&лащане:", cbxPaymentType, PatientButtons()},
    }));
    Whole->addStretch();

    auto* Buttons = new QHBoxLayout;
    Buttons->addWidget(SideButton(acClearTotal));
    Buttons->addStretch();
    for (TAction* Action : {acPrintTicket, acConfirm, acClose})
        Buttons->addWidget(SideButton(Action));
    Whole->addLayout(Buttons);
    Whole->addWidget(new QLabel("F1 - Избор     F4 - Отстъпка     F6 - Ед. цена     F7 - Лек. справочник     "
                                "F8 - Изтрий реда, а от \"всичко\" - рецептата"));
    SetTabOrder(TabStopsAsLaidOut(*Whole));
}

void TPrescriptionCalcForm::Refresh()
{
    const auto Money = [](Currency Amount) { return FormatFloat("0.00", Amount.ToDouble()); };
    for (TCalculatorRow* Row : FRows)
        Row->Refresh();
    edPatientTotal->setText(Money(FCalc.PatientTotal()));
    edReimbursationTotal->setText(Money(FCalc.ReimbursationTotal()));
    lblUnitSalePriceTotal->setText(Money(FCalc.PatientTotal() + FCalc.ReimbursationTotal()));
    edPrescriptionsPatientTotal->setText(Money(FPrescriptionsPatientTotal));
    edPrescriptionsReimbursationTotal->setText(Money(FPrescriptionsReimbursationTotal));
    cbxPaymentType->SetKeyValue(int(FCalc.PaymentType));
    cbxPaymentType->setEnabled(IsEditable());
}

void TPrescriptionCalcForm::FocusCode()
{
    FRows.first()->edNZOKCode->Enter();
}

TCalculatorRow* TPrescriptionCalcForm::FocusedRow() const
{
    const auto Found =
        std::ranges::find_if(FRows, [this](const QWidget* Row) { return Row->isAncestorOf(focusWidget()); });
    return Found == FRows.end() ? nullptr : *Found;
}

// Enter goes from the code to the quantity, and from the other fields of a line to the next line.
bool TPrescriptionCalcForm::KeyPreview(QKeyEvent& Key)
{
    if (TCalculatorForm::KeyPreview(Key))
        return true;
    TCalculatorRow* const Row = FocusedRow();
    const bool LeavesCode = ReadsCodes();
    if (!Row || Key.modifiers() & ~Qt::KeypadModifier ||
        !(IsEnter(Key) || (LeavesCode && Key.key() == Qt::Key_Tab)))
        return false;
    if (!CommitPending())
        return true;
    if (LeavesCode && Row->Line.HasArticle())
        Row->edPrescribedQnt->Enter();
    else if (Row != FRows.last())
        FRows[FRows.indexOf(Row) + 1]->edNZOKCode->Enter();
    else
        edPatientTotal->setFocus();
    return true;
}

bool TPrescriptionCalcForm::ReadsCodes() const
{
    const TCalculatorRow* Row = FocusedRow();
    return Row && focusWidget() == Row->edNZOKCode;
}

// Puts another pack into the line that has its medicine.
void TPrescriptionCalcForm::TakeStrayCode(const QString& Code)
{
    const int ArticleID = ArticleOfCode(Code);
    const auto RowOf = [this](int ID) {
        return std::ranges::find_if(FRows, [ID](const TCalculatorRow* Row) {
            return (Row->Line.HasArticle() ? Row->Line.Article.ID() : -1) == ID;
        });
    };
    auto Found = RowOf(ArticleID);
    if (Found == FRows.end())
        Found = RowOf(-1);
    if (Found == FRows.end())
        throw EError(Format(
            "Кодът \"%s\" не е въведен.\r\nВ една рецепта се изписват най-много три лекарства.", {Code}));
    TCalculatorRow& Next = **Found;
    Next.edNZOKCode->Enter();
    Next.edNZOKCode->Type(Code);
    Next.edNZOKCode->TakeTyped();
    if (Next.Line.HasArticle())
        Next.edPrescribedQnt->Enter();
}

void TPrescriptionCalcForm::EraseLine(TCalculatorRow& Row)
{
    VoidLines({&Row.Line});
    Row.Clear();
    Row.edNZOKCode->Enter();
    Refresh();
}

// Empties the window. The sale's unique number is used up, so the next prescription gets another one.
void TPrescriptionCalcForm::ErasePrescription()
{
    VoidSale();
    for (TCalculatorRow* Row : FRows)
        Row->Clear();
    FCalc.PaymentType = ptCash;
    FocusCode();
    Refresh();
    if (!BeginSale())
        CloseWith(mrCancel);
}

void TPrescriptionCalcForm::acClearTotalExecute()
{
    FPrescriptionsPatientTotal += FCalc.PatientTotal();
    FPrescriptionsReimbursationTotal += FCalc.ReimbursationTotal();
    ErasePrescription();
}

void TPrescriptionCalcForm::acEraseExecute()
{
    TCalculatorRow* const Row = FocusedRow();
    if (!Row && qobject_cast<QLineEdit*>(focusWidget())) // the focus is among the sums
        ErasePrescription();
    if (!Row || !Row->Line.HasArticle())
        return;
    EraseLine(*Row);
    if (N18Mode)
        ShowN18Message("Позицията е анулирана!");
}
