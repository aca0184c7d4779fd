#include "Src/counter/blank/BlankLines.h"

#include "Platform/values/ProductCode.h"
#include "Src/core/codes/CodeChecks.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/counter/blank/BlankEditorForm.h"
#include "Src/counter/closing/Placard.h"
#include "Src/counter/people/CustomerPanel.h"
#include "Src/counter/saving/SaleSaving.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"
#include "Src/shared-ui/forms/ActionStates.h"

#include <QToolButton>

// Names the lots that have expired. The user may never see the window of lots.
static QString ExpiredLotsNote(const TSaleLine& Line, QDate Day)
{
    QStringList Notes;
    for (const TLotPart* Part : Line.Parts())
        if (Part->GivenQuantity() > 0 && Part->ExpiryDate.isValid() && Part->ExpiryDate < Day)
            Notes << Format("Срокът на годност на партида \"%s\" е изтекъл на %s г.!",
                            {Part->ParcelNo, Part->ExpiryDate.toString("dd.MM.yyyy")});
    return Notes.join(' ');
}

TBlankLine::TBlankLine(TBlankEditorForm& Editor, int Index) : FEditor(Editor), FIndex(Index)
{
    setObjectName(QString("panItem%1").arg(Index + 1));
    if (ReadScannedCodes)
        ReadScannedCodes(*edArticle);
    edArticle->OnTyped = [this](const QString& Text) { ArticleTyped(Text); };
    edQuantity->setAlignment(Qt::AlignRight);
    edQuantity->OnTyped = [this](const QString& Text) {
        const auto Shown = qScopeGuard([this] { Guarded([this] { FEditor.Refresh(); }); });
        TakeQuantity(Text);
        if (!AcceptQuantity())
            throw EAbort(); // keeps the user in the field
    };
    edTO->OnConvert = ReadDiscount;

    acDrugReference->setIconText("Справочник F7");
    acDrugReference->setToolTip("F7 - Лекарствен справочник");
    acPrescribedQnt->setIconText("Партиди F11");
    acPrescribedQnt->setToolTip("Разпределение на количеството по стикери");
    acDeleteItem->setIconText(N18Mode ? "Анулирай F8" : "Изтрий F8");
    acDeleteItem->setToolTip(N18Mode ? "Анулиране на позицията от рецептата"
                                     : "Изтриване на лекарството от рецептата");
    acLineMenu->setIconText("Още F9");
    acStornItem->setCheckable(true);
    mnuLine.addAction(acStornItem);

    const auto MayChange = [this] { return FEditor.IsEditable() && Line().HasArticle(); };
    EnableWhen({acDrugReference, acDeleteItem}, MayChange);
    EnableWhen({acPrescribedQnt}, [=, this] { return MayChange() && IsComplete(); });
    EnableWhen({acSelectArticle}, [this] { return edArticle->isEnabled(); });
    EnableWhen({acLineMenu}, [this] { return edArticle->isEnabled() || Line().HasArticle(); });
    EnableWhen({acStornItem}, [this] {
        return Line().HasArticle() && !FEditor.Document().IsCreatedNew && !FEditor.IsReadOnly();
    });
}

void TBlankLine::LayLine(const TLayoutRows& Rows)
{
    Enlarge(*lblArticleName, 1.1);
    FillRow(*lblArticleName);
    auto* Title = new QHBoxLayout;
    Title->addWidget(new QLabel(QString("Лекарство %1:").arg(FIndex + 1)));
    Title->addWidget(lblArticleName, 1);
    Title->addLayout(FWidgets = new QHBoxLayout);
    for (TAction* Action : {acPrescribedQnt, acDrugReference, acDeleteItem, acLineMenu})
        Title->addWidget(SmallButton(Action, true));

    auto* Frame = new QFrame;
    Frame->setFrameShape(QFrame::StyledPanel);
    auto* Content = new QVBoxLayout(Frame);
    const int Gap = fontMetrics().height() / 5;
    Content->setContentsMargins(2 * Gap, Gap, 2 * Gap, Gap);
    Content->setSpacing(Gap);
    Content->addLayout(Title);
    Content->addWidget(Panel(Rows));
    lblExpired->setWordWrap(true);
    Enlarge(*lblExpired, 1);
    SetTextColour(*lblExpired, Qt::red);
    Content->addWidget(lblExpired);
    Frame->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    Lay({{Frame}});
}

void TBlankLine::AddWidget(QWidget* Widget)
{
    FWidgets->addWidget(Widget);
}

void TBlankLine::AddMenuAction(TAction* Action)
{
    mnuLine.addAction(Action);
}

bool TBlankLine::IsComplete() const
{
    return Line().HasArticle() && Line().DistributedQuantity() > 0;
}

void TBlankLine::Refresh(bool IsReached)
{
    TSaleLine& Shown = Line();
    for (QWidget* Field : findChildren<QWidget*>())
        if (auto* Control = dynamic_cast<IObjectControl*>(Field)) {
            if (Control->Binding().DataObject() == &Shown)
                Control->RefreshFromObject();
            else
                Control->SetDataObject(&Shown);
        }
    QFont Font = lblArticleName->font();
    Font.setStrikeOut(Shown.IsStorned());
    lblArticleName->setFont(Font);
    lblArticleName->setText(Shown.Article.CYR_NAME());
    acStornItem->setChecked(Shown.IsStorned());
    lblExpired->setText(ExpiredLotsNote(Shown, FEditor.Document().SaleDate().date()));
    lblExpired->setHidden(lblExpired->text().isEmpty());

    const ELineStage Stage = IsComplete()         ? ELineStage::HasQuantity
                             : Shown.HasArticle() ? ELineStage::HasArticle
                             : IsReached          ? ELineStage::Open
                                                  : ELineStage::Closed;
    const bool MayChange = FEditor.IsEditable();
    edArticle->setEnabled(MayChange && Stage >= ELineStage::Open);
    edQuantity->setEnabled(MayChange && Stage >= ELineStage::HasArticle);
    edTO->setEnabled(MayChange && Stage >= ELineStage::HasQuantity);
    ShowLine(Stage, MayChange);
    for (QAction* Action : actions())
        static_cast<TAction*>(Action)->Renew();
}

// Emptying the code deletes the line: left in place, it would be a gap above the others.
void TBlankLine::ArticleTyped(const QString& Text)
{
    if (Text.isEmpty())
        return acDeleteItem->Execute();
    const QString PackCode =
        ExtractGS1ProductCode && !ExtractGS1ProductCode(Text).isEmpty() ? Text : QString();
    if (!PackCode.isEmpty() && !FEditor.AddOns().AllAgree(&TSaleAddOn::AcceptPackCode, PackCode))
        throw EAbort();
    if (!TakeArticle(Text))
        throw EAbort(); // keeps the user in the field
    ArticleTaken(PackCode);
}

void TBlankLine::TakeScan(const QString& Code)
{
    if (!edArticle->isEnabled())
        throw EError(Format("Кодът \"%s\" не е въведен.\r\nДовършете полетата преди лекарство %d и го "
                            "сканирайте отново.",
                            {Code, FIndex + 1}));
    edArticle->Enter();
    edArticle->Type(Code);
    edArticle->TakeTyped();
    edQuantity->Enter();
}

void TBlankLine::ArticleTaken(const QString& PackCode)
{
    if (!PackCode.isEmpty() && !FEditor.AddOns().AllAgree(&TSaleAddOn::AcceptPack, Line(), PackCode)) {
        if (Line().EMVSBarcodesCount() == 0) // otherwise the refused pack was one more of an accepted line
            Remove();
        FEditor.Refresh();
        Focus();
        throw EAbort();
    }
    FEditor.AddOns().Tell(&TSaleAddOn::ArticleSet, Line(), PackCode);
    FEditor.Document().SetModified(true);
    FEditor.Refresh();
}

bool TBlankLine::AcceptQuantity()
{
    const bool IsAccepted = FEditor.AddOns().AllAgree(&TSaleAddOn::AcceptLine, Line());
    if (!IsAccepted)
        DropQuantity();
    return IsAccepted;
}

void TBlankLine::acSelectArticleExecute()
{
    edArticle->Revert();
    if (!CommitFocused() || !SelectArticle())
        return;
    ArticleTaken();
    edQuantity->Enter();
}

void TBlankLine::acDiscountExecute()
{
    if (CommitFocused() && edTO->isEnabled())
        GoToDiscount();
}

void TBlankLine::GoToDiscount()
{
    edTO->setFocus();
    edTO->selectAll();
}

// Opens the article. The line keeps it as it was priced.
void TBlankLine::acDrugReferenceExecute()
{
    if (TArticle Article; CommitFocused() && Article.Load(Line().Article.ID()))
        Article.Edit(true);
}

void TBlankLine::acPrescribedQntExecute()
{
    if (!CommitFocused())
        return;
    Distribute();
    FEditor.Refresh();
}

void TBlankLine::acDeleteItemExecute()
{
    if (!ConfirmDeletion(Line()))
        return;
    TSaleDocument& Sale = FEditor.Document();
    CheckArticleMayMove(Line().Article.ID(), Sale.Traits().Store());
    UndoTyping(window()->focusWidget()); // the text was not meant for the line that moves up
    LogN18VoidSaleItem(Sale, Line());
    Remove();
    FEditor.Refresh();
    Focus();
}

void TBlankLine::acLineMenuExecute()
{
    if (!CommitFocused())
        return;
    if (!isAncestorOf(QApplication::focusWidget()))
        Focus();
    for (QAction* Action : mnuLine.actions())
        static_cast<TAction*>(Action)->Renew();
    mnuLine.popup(lblArticleName->mapToGlobal(lblArticleName->rect().bottomRight()));
}

void TBlankLine::acStornItemExecute()
{
    if (Line().IsStorned() || Confirm("Сигурни ли сте, че желаете да сторнирате тази позиция?")) {
        Line().SetIsStorned(!Line().IsStorned());
        FEditor.Document().SetModified(true);
    }
    FEditor.Refresh();
}

TBlankLines::TBlankLines(const std::function<TBlankLine*(int Index)>& MakeLine)
{
    TLayoutRows Rows;
    for (int Index = 0; Index < Count; ++Index)
        Rows.push_back({FLines.emplace_back(MakeLine(Index))});
    Lay(Rows);
}

TBlankLine* TBlankLines::Focused() const
{
    const auto Found = std::ranges::find_if(
        FLines, [this](const TBlankLine* Line) { return Line->isAncestorOf(window()->focusWidget()); });
    return Found == FLines.end() ? nullptr : *Found;
}

void TBlankLines::Refresh()
{
    bool IsReached = true;
    for (TBlankLine* Line : std::as_const(FLines)) {
        Line->Refresh(IsReached);
        IsReached = Line->IsComplete();
    }
}

int ReadBlankQuantity(const QString& Typed)
{
    const int Quantity = IsValidBarcode(Typed) ? 0 : std::abs(Typed.toInt());
    if (Quantity < 1 || Quantity >= 1'000'000)
        throw EError(
            Format("\"%s\" не е количество. Въведете цяло число, по-голямо от нула.", {Typed.left(20)}));
    return Quantity;
}

QWidget* Narrow(QWidget* Field, int Digits)
{
    Field->setFixedWidth(Field->fontMetrics().horizontalAdvance('0') * (Digits + 2));
    return Field;
}

QWidget* SmallButton(TAction* Action, bool IsFlat)
{
    auto* Button = new QToolButton;
    Button->setDefaultAction(Action);
    Button->setFocusPolicy(Qt::NoFocus);
    Button->setAutoRaise(IsFlat);
    QObject::connect(Action, &QAction::visibleChanged, Button,
                     [=] { Button->setVisible(Action->isVisible()); });
    return Button;
}

void AllowTyping(QLineEdit& Field, bool Allowed)
{
    Field.setReadOnly(!Allowed);
    Field.setFocusPolicy(Allowed ? Qt::StrongFocus : Qt::NoFocus);
}
