#include "Src/nzok-dialogs/editor/PrescriptionLine.h"

#include "Src/core/codes/CodeChecks.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/windows/Focus.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/blank/BlankEditorForm.h"
#include "Src/counter/closing/Placard.h"
#include "Src/nzok-prescriptions/periods/FundPeriods.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/ActionStates.h"

TPrescriptionLine::TPrescriptionLine(TBlankEditorForm& Editor, TPrescription& Prescription, int Index)
    : TBlankLine(Editor, Index),
      FPrescription(Prescription),
      FMayDiscount(UserHasRight(GetCurrentUserID(), raDiscountPrescriptionLines))
{
    if (ReadScannedCodes)
        ReadScannedCodes(*edMKB);
    edMKB->OnTyped = [this](const QString& Text) { MKBTyped(Text); };
    edMKB->setToolTip("Код на диагнозата (F1 - избор)");
    edArticle->setToolTip("НЗОК код, баркод или код на стоката (F1 - избор)");
    edQuantity->setToolTip("Предписано количество в най-малката мярка");
    edPackQuantity->setToolTip("Предписано количество в опаковки, например 2 или 1/15");
    edUnitSalePrice->setToolTip("Цена на една опаковка");
    edPackQuantity->setAlignment(Qt::AlignRight);
    edPackQuantity->OnTyped = [this](const QString& Text) {
        TakePacks(Text);
        const bool IsAccepted = AcceptQuantity();
        FEditor.Refresh();
        if (!IsAccepted)
            throw EAbort();
    };
    for (TDVObjectEdit* Field : {edItemPeriod, edUnitSalePrice, edTO, edPatientPrice})
        Field->OnValueChanged = [this](const QVariant&, const QVariant&) { Recalculate(); };
    for (QLineEdit* Money : {edUnitSalePrice, edTO, edPatientPrice})
        AllowTyping(*Money, FMayDiscount);

    EnableWhen({acSelectArticle}, [this] { return edMKB->isEnabled() || edArticle->isEnabled(); });
    EnableWhen({acGenerateLot, acCodesTransfer}, [this] { return edArticle->isEnabled(); });
    EnableWhen({acLinkedTransfer}, [this] { return edQuantity->isEnabled(); });
    EnableWhen({acPriceFromBuyPrice},
               [this] { return acPriceFromBuyPrice->isVisible() && edTO->isEnabled(); });
    EnableWhen({acTreatmentDuration}, [this] { return edItemPeriod->isEnabled(); });
    acPriceFromBuyPrice->setVisible(FMayDiscount && (GeneralOptions->AllowNZOKPosDiscountForSUPriceVat() ||
                                                     GeneralOptions->AllowNZOKPosDiscountMar()));
    for (TAction* Action :
         {acGenerateLot, acLinkedTransfer, acCodesTransfer, acPriceFromBuyPrice, acTreatmentDuration})
        AddMenuAction(Action);

    for (QLabel* Text : {lblDiseaseName, lblFundInfo})
        FillRow(*Text);
    SetTextColour(*lblFundInfo, Qt::darkRed);
    lblFacts->setTextFormat(Qt::RichText);
    LayLine({{Panel({{"МКБ:", Narrow(edMKB, 5), "код:", Narrow(edArticle, 5), "кол.:", Narrow(edQuantity, 4),
                      "оп.:", Narrow(edPackQuantity, 3), "дни:", Narrow(edItemPeriod, 3),
                      "цена:", Narrow(edUnitSalePrice, 7), "ТО %:", Narrow(edTO, 3),
                      "пациент:", Narrow(edPatientPrice, 6)}})},
             {lblDiseaseName, lblFacts},
             {lblFundInfo}});
}

bool TPrescriptionLine::OffersMKBAbove() const
{
    return FIndex > 0 && Line().MKB().isEmpty() && !Line().HasArticle();
}

QString TPrescriptionLine::MKB() const
{
    return OffersMKBAbove() ? FPrescription.GetItem(FIndex - 1).MKB() : Line().MKB();
}

void TPrescriptionLine::ShowLine(ELineStage Stage, bool MayChange)
{
    const TPrescriptionItem& Shown = Line();
    const bool HasArticle = Stage >= ELineStage::HasArticle, IsPriced = Stage >= ELineStage::HasQuantity;
    const bool IsOpen = HasArticle ? !FEditor.IsReadOnly() : MayChange && Stage == ELineStage::Open;
    const bool HasQuantity = HasArticle && Shown.PrescribedQuantity() > 0;

    edMKB->Show(HasArticle || IsOpen ? MKB() : QString());
    edMKB->setEnabled(IsOpen && !(FPrescription.IsHeaderPreset && !Shown.MKB().isEmpty()));
    edArticle->Show(Shown.Article.NZOK_CODE());
    edArticle->setEnabled(edArticle->isEnabled() && !MKB().isEmpty());
    edQuantity->Show(HasQuantity ? QString::number(Shown.PrescribedQuantity()) : QString());
    edPackQuantity->Show(HasQuantity ? Shown.PrescribedPackQuantity() : QString());
    edPackQuantity->setEnabled(edQuantity->isEnabled());
    edPackQuantity->setFocusPolicy(IsPriced ? Qt::ClickFocus : Qt::StrongFocus); // Tab needs only one
    edItemPeriod->setEnabled(IsPriced && IsOpen);
    for (QWidget* Money : {edUnitSalePrice, edPatientPrice})
        Money->setEnabled(IsPriced && MayChange);

    const bool IsOffered = IsOpen && OffersMKBAbove();
    lblDiseaseName->setText(FPrescription.GetItem(FIndex - IsOffered).DiseaseName());
    lblDiseaseName->setToolTip(lblDiseaseName->text());
    lblFacts->setText(HasArticle ? Facts() : QString());
    lblFundInfo->setText(GetNHIFXlsInfoText(Shown.Article.NZOK_CODE()).simplified());
    lblFundInfo->setToolTip("<p>" + lblFundInfo->text().toHtmlEscaped());
    lblFundInfo->setHidden(lblFundInfo->text().isEmpty());
}

QString TPrescriptionLine::Facts() const
{
    const TPrescriptionItem& Shown = Line();
    QString Facts;
    const auto Add = [&](const QString& Caption, const QString& Value, const QString& Style = {}) {
        if (!Value.isEmpty())
            Facts +=
                QString("&nbsp;&nbsp; %1 <b style='%3'>%2</b>").arg(Caption, Value.toHtmlEscaped(), Style);
    };
    const auto Units = [&](int Quantity) {
        return QString("%1 %2").arg(Quantity).arg(Shown.Measure().ShortName);
    };
    Add("налично:", GeneralOptions->UsePackAvailQtysInPrescriptions() ? Shown.AvailablePackQuantity()
                                                                      : Units(Shown.AvailableQuantity()));
    Add("рафт:", Shown.ShelfName());
    if (IsComplete()) {
        Add("отпуснато:", Units(Shown.GivenQuantity()),
            Shown.GivenQuantity() < Shown.PrescribedQuantity() ? "color: red" : "");
        Add("стикери:", Shown.StickersStr());
        Add("НЗОК:", MoneyText(Shown.ReimbursationPrice()));
    }
    if (Shown.TreatmentDuration() > 0)
        Add("лечение:", QString("%1 дни").arg(Shown.TreatmentDuration()));
    return Facts;
}

void TPrescriptionLine::Focus()
{
    (edMKB->isEnabled() ? edMKB : edArticle)->Enter();
}

void TPrescriptionLine::FocusField(const QString& Name)
{
    const QHash<QString, QLineEdit*> Fields{{"MKB", edMKB},
                                            {"PrescribedQuantity", edQuantity},
                                            {"GivenQuantity", edQuantity},
                                            {"ItemPeriod", edItemPeriod},
                                            {"UnitSalePrice", edUnitSalePrice}};
    if (QLineEdit* Field = Fields.value(Name, edArticle); TrySetFocus(Field))
        Field->selectAll();
    else
        Focus();
}

void TPrescriptionLine::GoToDiscount()
{
    if (AppOptions->UseDefNZOKDiscountAfterKey() && Line().Article.DEFAULT_DISCOUNT_NZOK() > 0) {
        Line().SetDiscount(Line().Article.DEFAULT_DISCOUNT_NZOK());
        Recalculate();
    }
    if (FMayDiscount)
        TBlankLine::GoToDiscount();
}

void TPrescriptionLine::Recalculate()
{
    if (FEditor.IsEditable())
        FPrescription.Recalculate({.ItemIndex = FIndex});
    FEditor.Refresh();
}

void TPrescriptionLine::acPriceFromBuyPriceExecute()
{
    if (!CommitFocused())
        return;
    Line().SetPatientPriceFromBuyPrice();
    Recalculate();
}

void TPrescriptionLine::acTreatmentDurationExecute()
{
    QString Typed = QString::number(Line().TreatmentDuration());
    if (!CommitFocused() || !InputQueryDlg(acTreatmentDuration->text(), "Дни, разрешени от НЗОК:", Typed))
        return;
    bool IsNumber = false;
    const int Days = Typed.toInt(&IsNumber);
    if (!IsNumber || Days < 0 || Days > 9999)
        throw EError(Format("\"%s\" не е брой дни.", {Typed}));
    Line().SetTreatmentDuration(Days);
    FEditor.Refresh();
}
