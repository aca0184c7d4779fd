#include "Src/counter/blank/BlankEditorForm.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/forms/HeldTimers.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/windows/Focus.h"
#include "Src/core/windows/Shortcuts.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/closing/Placard.h"
#include "Src/counter/saving/SaleRecords.h"
#include "Src/fiscal/checks/UniqueNumber.h"
#include "Src/fiscal/documents/TicketTexts.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/forms/TabOrder.h"

#include <QPushButton>
#include <QScrollArea>
#include <QTabBar>

TBlankEditorForm::TBlankEditorForm(ESaleKind Kind, const QString& Caption,
                                   std::unique_ptr<TSaleDocument> Document, QWidget* Owner)
    : TTVNForm(Caption, Owner),
      FDocument(std::move(Document)),
      FDoctor(new TDoctorField(FDocument->Doctor)),
      FPatient(new TBlankPatientField(FDocument->Customer)),
      FKind(Kind)
{
    FormStore.StoredProps = sfpLeft | sfpTop;
    FDoctor->OnChanged = [this] {
        DoctorChanged();
        FDocument->SetModified(true);
        Refresh();
    };
    FPatient->OnChanged = [this](bool WasTyped) { TakePatient(WasTyped); };

    cbxPaymentType->SetKeyItems(SinglePaymentTypeItems());
    cbxPaymentType->setToolTip("Промяна на типа на плащане");
    cbxPaymentType->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    cbxPaymentType->setMinimumContentsLength(12);
    connect(cbxPaymentType, &QComboBox::activated, this, [this] {
        Guarded([this] {
            FDocument->SetPaymentType(AllowedPaymentType(TPaymentType(cbxPaymentType->KeyValue())));
            Refresh();
        });
    });
    cbPrintTicket->setChecked(GeneralOptions->PRINT_TICKET_REQUIRED());
    connect(cbPrintInvoice, &QCheckBox::clicked, this,
            [this](bool Wanted) { Guarded([&] { InvoiceClicked(Wanted); }); });

    acOKAndPrint->setToolTip("Потвърди и отпечатай бланката");
    EnableWhen({acToggleTicket}, [this] { return !N18Mode && MayTickReceipt(); });
    EnableWhen({acTicketTexts}, CanPrintTicketTexts);
    EnableWhen({acStornAllItems},
               [this] { return !FDocument->IsCreatedNew && !FIsReadOnly && !FDocument->Lines().isEmpty(); });
    AddShortcutsAction(*this);
}

// Controls are destroyed before the sale that they show.
TBlankEditorForm::~TBlankEditorForm()
{
    delete pcBlank;
}

void TBlankEditorForm::LayBlank(const TLayoutRows& Head,
                                const std::function<TBlankLine*(int Index)>& MakeLine,
                                const TLayoutRows& Foot)
{
    QWidget* const Top = Panel(Head);
    QWidget* const Bottom = Panel(Foot);
    for (QWidget* Part : {Top, Bottom})
        BindControls(*Part, FDocument.get());
    FLines = new TBlankLines(MakeLine);
    for (TBlankLine* Line : *FLines)
        Line->AddMenuAction(acStornAllItems);

    auto* Blank = new QWidget;
    auto* Parts = new QVBoxLayout(Blank);
    Parts->setContentsMargins({});
    for (QWidget* Part : QWidgetList{Top, FLines, Bottom})
        Parts->addWidget(Part);
    Parts->addStretch();
    // Set here, since the grids' spacing would take it from them.
    for (QHBoxLayout* Row : Blank->findChildren<QHBoxLayout*>())
        Row->setSpacing(fontMetrics().height() / 3);
    for (QGridLayout* Rows : Blank->findChildren<QGridLayout*>())
        Rows->setVerticalSpacing(fontMetrics().height() / 5);

    // With large letters on a small screen the blank scrolls; the buttons stay in sight.
    auto* Page = new QScrollArea;
    Page->setFrameShape(QFrame::NoFrame);
    Page->setFocusPolicy(Qt::NoFocus);
    Page->setWidgetResizable(true);
    Page->setWidget(Blank);
    pcBlank->addTab(Page, "Рецепта");
    pcBlank->setDocumentMode(true);
    pcBlank->setTabBarAutoHide(true);
    pcBlank->setFocusPolicy(Qt::NoFocus);
    pcBlank->tabBar()->setFocusPolicy(Qt::NoFocus);

    lblKeys->setText(
        "F1 - Избор    F6 - Редакция    Insert - Последните лекар и клиент    F4 - Отстъпка    F10 - Ресто");
    FillRow(*lblKeys);
    auto* Buttons = new QHBoxLayout;
    Buttons->addLayout(FOfferedButtons = new QHBoxLayout);
    Buttons->addStretch();
    for (TAction* Action : {acOK, acOKAndPrint, acCancel})
        Buttons->addWidget(ActionButton(Action));
    auto* Whole = new QVBoxLayout(this);
    Whole->addWidget(pcBlank, 1);
    Whole->addLayout(Buttons);
    Whole->addWidget(lblKeys);

    QWidgetList Stops = TabStopsAsLaidOut(*Parts) + TabStopsAsLaidOut(*Buttons);
    SetTabOrder(Stops);
    Stops.first()->setFocus();
}

void TBlankEditorForm::SetPaperColour(const QColor& Colour)
{
    QPalette Colours = QApplication::palette();
    if (Colour.isValid()) {
        Colours.setColor(QPalette::Window, Colour);
        Colours.setColor(QPalette::Active, QPalette::WindowText, Qt::black);
    }
    // Locked fields get a colour that is easy to read: what they hold still matters.
    const bool IsPaperLight = Colours.color(QPalette::Window).lightness() > 128;
    Colours.setColor(QPalette::Disabled, QPalette::Text, IsPaperLight ? QColor(80, 80, 80) : Qt::lightGray);
    Colours.setColor(QPalette::Disabled, QPalette::WindowText, Qt::darkGray);
    setPalette(Colours);
}

bool TBlankEditorForm::TellIfInventoried() const
{
    if (FDocument->InventorisedArticlesMessage().isEmpty())
        return false;
    ShowInfo("В рецептата са изписани стоки, които в момента се инвентаризират.\r\n"
             "Всякакви манипулации върху стоките са забранени.");
    return true;
}

bool TBlankEditorForm::Execute()
{
    TSaleDocument& Sale = *FDocument;
    if (Sale.IsNew()) {
        if (!AssignN18DocumentUNP(Sale.N18Document, Sale.UserID()))
            return false;
        Sale.SetDocumentNo(NextDocumentNo(Sale.Traits().SaleType));
        Sale.SetDiscountMethod(TDiscountMethod(GeneralOptions->SALE_DISCOUNT_METHOD()));
        NumberNewSale();
    }
    FWasSoldByCard = !Sale.IsNew() && Sale.HasCard();
    if (const QString& Number = Sale.N18Document.N18UNP(); !Number.isEmpty())
        setWindowTitle(windowTitle() + Format(" ( %s )", {Number}));
    cbPrintTicket->setHidden(N18Mode);
    FAddOns.Join(*this);
    Refresh();

    const QSize Blank = static_cast<QScrollArea*>(pcBlank->widget(0))->widget()->sizeHint();
    const QSize Wanted(std::max(Blank.width(), lblKeys->sizeHint().width()) + 2 * fontMetrics().height(),
                       sizeHint().height() - pcBlank->widget(0)->sizeHint().height() + Blank.height());
    const QSize Roomy(63 * fontMetrics().height(), 0); // for e-prescription numbers and long names
    resize(
        Wanted.expandedTo(Roomy).boundedTo(screen()->availableSize() - QSize(0, 2 * fontMetrics().height())));
    if (ShowModal() != mrOk)
        return false;
    FAddOns.TellCompleted();
    return true;
}

// Add-ons may ask questions or close the window, so they wait until it stands on the screen.
void TBlankEditorForm::DoAfterShow()
{
    CallSoon(this, [this] {
        FAddOns.Tell(&TSaleAddOn::Shown);
        Opened();
    });
}

bool TBlankEditorForm::IsEditable() const
{
    const bool NeedsNoReceipt = N18Mode && !FDocument->IsCreatedNew && FDocument->PaymentType() == ptDeferred;
    return !FIsReadOnly && !FWasSoldByCard && !FClosing.MayHaveReceipt() && !NeedsNoReceipt;
}

void TBlankEditorForm::Refresh()
{
    FDoctor->Refresh();
    FPatient->Refresh();
    FLines->Refresh();
    RefreshBoundControls(*this);
    cbxPaymentType->SetKeyValue(FDocument->PaymentTypeNumber());
    cbxPaymentType->setEnabled(IsEditable());
    cbPrintTicket->setEnabled(MayTickReceipt());
    cbPrintInvoice->setEnabled(!FIsReadOnly && (N18Mode || !AppOptions->PrintInvoicesOnCashRegister() ||
                                                AppOptions->IsCashRegisterConnected()));
    ShowHeadAndFoot();
    FAddOns.Tell(&TSaleAddOn::Changed);
}

TSaleLine* TBlankEditorForm::WorkingLine()
{
    const TBlankLine* Focused = FLines->Focused();
    return Focused && Focused->Line().HasArticle() ? &Focused->Line() : nullptr;
}

void TBlankEditorForm::Offer(EOfferPlace Place, TAction* Action)
{
    Action->setShortcutContext(Qt::WidgetWithChildrenShortcut);
    if (!actions().contains(Action))
        addAction(Action);
    if (Place == EOfferPlace::Buttons)
        FOfferedButtons->addWidget(SideButton(Action));
    else if (Place == EOfferPlace::LinesMenu)
        for (TBlankLine* Line : *FLines)
            Line->AddMenuAction(Action);
}

void TBlankEditorForm::AddLineWidget(const TLineWidgetMaker& Make)
{
    for (TBlankLine* Line : *FLines)
        Line->AddWidget(Make([Line] { return Line->Line().HasArticle() ? &Line->Line() : nullptr; }));
}

void TBlankEditorForm::AddPage(const QString& Title, QWidget* Page)
{
    pcBlank->addTab(Page, Title);
}

void TBlankEditorForm::ShowPage(QWidget* Page, bool Visible)
{
    pcBlank->setTabVisible(pcBlank->indexOf(Page), Visible);
    int Shown = 0;
    for (int Index = 0; Index < pcBlank->count(); ++Index)
        Shown += pcBlank->isTabVisible(Index);
    pcBlank->tabBar()->setVisible(Shown > 1);
}

void TBlankEditorForm::SetCustomer(int ID)
{
    FPatient->Load(ID);
    TakePatient(false);
}

void TBlankEditorForm::TakePatient(bool WasTyped)
{
    FIsPatientCopied = false;
    PatientChanged(WasTyped);
    FDocument->SetModified(true);
    Refresh();
    FAddOns.Tell(&TSaleAddOn::CustomerSet);
}

void TBlankEditorForm::CopyLastPeople()
{
    const auto Last = OpenQuery(R"(SELECT COALESCE(D.DOCTOR_ID, P.DOCTOR_ID) DOCTOR_ID, S.CUSTOMER_ID
                                   FROM SALE S
                                   LEFT JOIN DRUG_SALE D ON D.ID = S.ID
                                   LEFT JOIN PRESCRIPTION P ON P.ID = S.ID
                                   WHERE S.ID = :ID)",
                                {{"ID", LastSaleID()}});
    if (Last->IsEmpty())
        return QApplication::beep();
    FDoctor->edDoctorUIN->Revert();
    FPatient->edPatientEGN->Revert();
    if (!Last->Field("DOCTOR_ID").IsNull())
        SetDoctor(Last->Field("DOCTOR_ID").AsInteger());
    SetCustomer(Last->Field("CUSTOMER_ID").AsInteger());
    FIsPatientCopied = true;
}

// Goes to the patient when no field shows the property: it is his.
void TBlankEditorForm::FocusField(const QString& Property)
{
    pcBlank->setCurrentIndex(0);
    if (!TrySetFocus(FindControlByDataProperty(*this, Property)))
        TrySetFocus(FPatient);
}

// Whether the card brings a patient. Whoever fetches the medicines may hand over one of his own.
bool TBlankEditorForm::BringsPatient(const QString& Code) const
{
    const TCustomer& Patient = FDocument->Customer;
    if (Patient.ID() <= DefaultCustomerID || (FIsPatientCopied && FDocument->Lines().isEmpty()))
        return true; // the last one was copied for the sake of his doctor
    if (Patient.Barcode().trimmed() == Code)
        return false; // loaded anew, he would lose the booklet that came with the prescription
    const QString Differ =
        Format("Рецептата е на %s. Картата \"%s\" е на друг клиент.", {Patient.Name(), Code});
    if (!FPatient->isEnabled())
        throw EError(Differ);
    return ConfirmWithCare(Differ + "\r\nЖелаете ли да смените пациента?");
}

// Takes a code that was scanned outside its field: a card goes to the patient, a medicine to the line that
// has it, or to the next free one. Codes that the field with the focus reads itself are left to it.
bool TBlankEditorForm::TakeStrayCode(const QString& Code)
{
    if (IsCustomerCard(Code)) {
        if (FPatient->isAncestorOf(focusWidget()))
            return false;
        FStray.GiveBack();
        if (BringsPatient(Code))
            FPatient->edPatientEGN->OnTyped(Code);
        return true;
    }
    const TBlankLine* Focused = FLines->Focused();
    if ((Focused && Focused->edArticle->hasFocus()) || !NamesGoods(Code))
        return false;
    FStray.GiveBack();
    CommitPending(); // taking over a quantity opens the next line
    const int ArticleID = ArticleOfCode(Code);
    for (TBlankLine* Line : *FLines)
        if (!Line->Line().HasArticle() || Line->Line().Article.ID() == ArticleID) {
            Line->TakeScan(Code);
            return true;
        }
    throw EError(
        Format("Кодът \"%s\" не е въведен.\r\nВ една рецепта се изписват най-много три лекарства.", {Code}));
}

// Dates a new sale anew when midnight has passed since
// its window opened, and tells when that changes the sum.
bool TBlankEditorForm::FollowDay()
{
    const QDate Today = N18Date(), Before = std::exchange(FOpenedOn, Today);
    if (Today == Before || !FDocument->IsNew() || FDocument->SaleDate().date() != Before)
        return true;
    const Currency Told = FDocument->GetTotalPrice();
    FDocument->DateNow();
    DayChanged();
    const Currency Total = FDocument->GetTotalPrice();
    if (Total != Told)
        ShowWarning(
            Format("Започна нов ден с други цени. Вместо %.2f лв. сумата за плащане вече е %.2f лв.\r\n"
                   "Кажете я на клиента и потвърдете отново.",
                   {Told, Total}));
    return Total == Told;
}

bool TBlankEditorForm::KeyPreview(QKeyEvent& Key)
{
    if (!FollowDay())
        return true;
    QWidget* const From = focusWidget();
    if (IsEditable() ? FStray.Take(Key, From, [this](const QString& Code) { return TakeStrayCode(Code); })
                     : FStray.RefuseInStoredSale(Key, From))
        return true;
    const Qt::KeyboardModifiers Held = Key.modifiers() & ~Qt::KeypadModifier;
    if (Key.key() == Qt::Key_Insert && !Held &&
        (FDoctor->isAncestorOf(From) || FPatient->isAncestorOf(From))) {
        CopyLastPeople();
        return true;
    }
    const bool MovesOn = qobject_cast<QLineEdit*>(From) ? IsEnter(Key) || Key.key() == Qt::Key_Tab
                                                        : IsEnter(Key) && qobject_cast<QDateTimeEdit*>(From);
    if (!MovesOn || Held)
        return false;
    if (!CommitPending() || focusWidget() != From)
        return true;
    focusNextChild();
    if (auto* Next = qobject_cast<QLineEdit*>(focusWidget()))
        Next->selectAll(); // just after a dialog nothing else selects the text
    return true;
}

void TBlankEditorForm::acStornAllItemsExecute()
{
    const bool Storned = !FDocument->Lines().first()->IsStorned();
    if (Storned && !Confirm("Сигурни ли сте, че желаете да сторнирате тази рецепта?"))
        return;
    for (TSaleLine* Line : FDocument->Lines())
        Line->SetIsStorned(Storned);
    FDocument->SetModified(true);
    Refresh();
}
