#include "Src/nzok-calculators/CalculatorRow.h"

#include "Src/core/codes/CodeChecks.h"
#include "Src/core/Messages.h"
#include "Src/core/users/UserRights.h"
#include "Src/counter/blank/BlankLines.h"
#include "Src/counter/closing/SaleRestoDialog.h"
#include "Src/counter/people/CustomerPanel.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/nzok-calculators/CalculatorForm.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/verification/windows/EMVSInfoGUI.h"

TCalculatorRow::TCalculatorRow(TCalculatorForm& Form, TFundCalculation& Calc,
                               std::function<void(TCalculatorRow&)> Erase)
    : Line(Calc.AddLine()),
      FForm(Form),
      FCalc(Calc),
      FErase(std::move(Erase)),
      FPacks(new TEMVSInfoGUI([this] { acAddGS1Barcode->Execute(); },
                              "Добави баркод за верифициране към позицията (Ctrl+1)"))
{
    if (ReadScannedCodes)
        ReadScannedCodes(*edNZOKCode);
    edNZOKCode->OnTyped = [this](const QString& Typed) {
        Choose(Typed.isEmpty() ? TNamedMedicine() : TCalculatorForm::FindMedicine(Typed));
    };
    edPrescribedQnt->OnTyped = [this](const QString& Typed) {
        Line.SetQuantity(DivisibleQuantity(Line.Article, ReadBlankQuantity(Typed)));
        Update();
    };
    edPosTO->OnTyped = [this](const QString& Typed) {
        Line.SetDiscount(ReadDiscount(Typed).toDouble());
        Update();
    };
    edUnitPrice->OnTyped = [this](const QString& Typed) { PriceTyped(Typed); };
    const bool MayDiscount = HasRight(raDiscountPrescriptionLines);
    for (TTypedField* Money : {edPosTO, edUnitPrice})
        AllowTyping(*Money, MayDiscount);

    acSelectArticle->setToolTip("Лекарства в наличност");
    acSetDiscountForSUPriceVat->setToolTip("Залагане на ТО % за прод. цена = ЦТЕ с ДДС (Ctrl+F4)");
    acSetDiscountForSUPriceVat->setVisible(
        MayDiscount &&
        (GeneralOptions->AllowNZOKPosDiscountForSUPriceVat() || GeneralOptions->AllowNZOKPosDiscountMar()));
    EnableWhen({acSelectArticle}, [this] { return FForm.IsEditable(); });
    EnableWhen({acSetDiscountForSUPriceVat},
               [this] { return FForm.IsEditable() && Line.SupplierUnitPriceVAT > 0; });
    LayOut();
}

void TCalculatorRow::LayOut()
{
    for (QWidget* Field : {edNZOKCode, edPrescribedQnt, edPosTO, edUnitPrice})
        Field->setToolTip("Натиснете F7 на някой от полетата, за да отворите лекарствения справочник");
    for (QLabel* Label : {lblArticleName, lblStock, lblWarning})
        FillRow(*Label);
    for (QLabel* Label : {lblArticleName, lblPatientTotal, lblReimbursation})
        Enlarge(*Label, 1);
    SetTextColour(*lblWarning, FullyPaidColour);

    const auto Row = [](std::initializer_list<QWidget*> Parts) {
        auto* Beside = new QHBoxLayout;
        for (QWidget* Part : Parts)
            Beside->addWidget(Part);
        return Beside;
    };
    const auto Heading = [this](const QString& Text) {
        auto* Label = new QLabel(Text);
        Label->setFixedWidth(fontMetrics().horizontalAdvance("НЗОК код 00:"));
        return Label;
    };
    auto* Rows = new QVBoxLayout(this);
    Rows->setContentsMargins({});
    Rows->setSpacing(fontMetrics().height() / 3);
    Rows->addLayout(Row({Heading(QString("НЗОК код %1:").arg(FCalc.Items.Count())), Narrow(edNZOKCode, 8),
                         SideButton(acSelectArticle), lblArticleName, FPacks}));
    QHBoxLayout* Money =
        Row({Heading("предп. кол:"), Narrow(edPrescribedQnt, 8), new QLabel("ТО%:"), Narrow(edPosTO, 5),
             new QLabel("ед. цена:"), Narrow(edUnitPrice, 7), SideButton(acSetDiscountForSUPriceVat)});
    Money->addStretch();
    Money->addLayout(Row({new QLabel("сума пац.:"), Narrow(lblPatientTotal, 6), new QLabel("НЗОК:"),
                          Narrow(lblReimbursation, 6)}));
    Rows->addLayout(Money);
    Rows->addWidget(lblStock);
    Rows->addWidget(lblWarning);
}

void TCalculatorRow::Clear()
{
    Line.Clear();
    FIsWarnedAboutReimbursementPrice = FIsWarnedAboutMaxPrice = false;
    for (TTypedField* Field : {edNZOKCode, edPrescribedQnt, edPosTO, edUnitPrice})
        Field->Revert();
}

void TCalculatorRow::Refresh()
{
    const TArticle& Article = Line.Article;
    const auto Shown = [this](const QString& Text) { return Line.HasArticle() ? Text : QString(); };
    const auto Money = [&](Currency Amount) { return Shown(FormatFloat("0.00", Amount.ToDouble())); };
    edNZOKCode->Show(Article.NZOK_CODE());
    edNZOKCode->setEnabled(FForm.IsEditable());
    edPrescribedQnt->Show(Shown(QString::number(Line.Quantity())));
    edPosTO->Show(Shown(FormatFloat("0.##", Line.Discount)));
    edUnitPrice->Show(Money(Line.UnitSalePrice));
    for (QWidget* Field : {edPrescribedQnt, edPosTO, edUnitPrice})
        Field->setEnabled(FForm.IsEditable() && Line.HasArticle());

    lblArticleName->setText(Article.CYR_NAME());
    lblArticleName->setToolTip(Article.IS_FULLY_PAID() ? "Заплаща се напълно от НЗОК" : "");
    SetTextColour(*lblArticleName,
                  Article.IS_FULLY_PAID() ? FullyPaidColour : palette().color(QPalette::WindowText));
    lblPatientTotal->setText(Money(Line.Shares().Patient));
    lblReimbursation->setText(Money(Line.Shares().Reimbursation));
    lblWarning->setText(Line.WarningMessage);
    lblWarning->setToolTip(Line.WarningMessage);
    lblStock->setText(Line.HasArticle()
                          ? Format("нал.кол.: %d     рафт: %s", {GetArticleQuantityLeft(Article.ID(), dkNZOK),
                                                                 DescribeShelf(Article.NZOK_SHELF_ID())})
                          : QString());
    const bool HasPacks = FForm.VerifiesPacks() && Article.EMVS_PRODUCT();
    FPacks->Refresh(HasPacks ? &Line.EMVSInfo : nullptr, Line.TotalGivenDifferentPacksCount(),
                    FForm.IsEditable());
}

void TCalculatorRow::Choose(const TNamedMedicine& Medicine)
{
    const TCalculatorLine* Listed = FCalc.FindItemByArticle(Medicine.ArticleID);
    if (Listed && Listed != &Line)
        throw EError("Лекарството вече е на друг ред от рецептата. Променете количеството там.");
    if (!Listed) {
        if (Line.HasArticle())
            FErase(*this);
        if (Medicine.ArticleID < 0)
            return;
        try {
            Line.SetArticle(Medicine.ArticleID);
            Update();
            TCalculatorForm::WarnIfInactive(Line.Article);
        } catch (const EError&) { // otherwise the next attempt would find the medicine there, without a price
            Line.Clear();
            throw;
        }
    } else if (FForm.IsAnotherPack(Line, Medicine)) {
        Line.SetQuantity(Line.Quantity() + Line.AtomicFactor());
        Update();
    }
    if (Medicine.PackID >= 0)
        Line.ScannedPacks += Medicine.PackID;
    if (!Medicine.PackCode.isEmpty())
        FForm.ScanPack(Line, Medicine.PackCode);
}

void TCalculatorRow::Update()
{
    if (IsValidNZOKCode(Line.Article.NZOK_CODE()))
        Line.SetDefaultUnitSalePrice();
    FForm.Refresh(); // shows the line behind the questions
    const Currency Price = Line.UnitSalePrice;
    if (!FIsWarnedAboutReimbursementPrice)
        FIsWarnedAboutReimbursementPrice =
            !Line.CheckPriceAboveReimbursement() || Line.UnitSalePrice != Price;
    const Currency Raised = Line.UnitSalePrice;
    if (!FIsWarnedAboutMaxPrice) {
        const bool IsAbove = !Line.CheckPriceBelowMaximum();
        FIsWarnedAboutMaxPrice = IsAbove || Line.UnitSalePrice != Raised;
        if (IsAbove)
            Line.WarningMessage = (Line.WarningMessage +
                                   Format(" Превишена максимална цена (%.2f)!", {Line.Article.MAX_PRICE()}))
                                      .trimmed();
    }
    FForm.Refresh();
}

void TCalculatorRow::PriceTyped(const QString& Typed)
{
    bool IsNumber = true;
    const Currency Price = Typed.isEmpty() ? 0 : Currency::FromString(Typed, &IsNumber);
    if (!IsNumber || Price < 0 || Price >= ImplausibleAmount)
        throw EError(Format("\"%s\" не е цена. Въведете цената на една опаковка.", {Typed}));
    Line.UnitSalePrice = ToCents(Price);
    Update();
}

void TCalculatorRow::acSelectArticleExecute()
{
    edNZOKCode->Revert();
    TArticle Chosen;
    if (!Chosen.SelectInStock())
        return;
    Choose({Chosen.ID()});
    edPrescribedQnt->Enter();
}

void TCalculatorRow::acFocusDiscountExecute()
{
    edNZOKCode->TakeTyped();
    edPosTO->Enter();
}

void TCalculatorRow::acFocusPriceExecute()
{
    edNZOKCode->TakeTyped();
    edUnitPrice->Enter();
}

void TCalculatorRow::acDrugReferenceExecute()
{
    TArticle Card; // loaded without the fund's data of a date, which must not be saved with the article
    if (!Line.HasArticle() || !Card.Load(Line.Article.ID()) || !Card.Edit(true))
        return;
    Line.ReloadArticle();
    Update();
}

void TCalculatorRow::acSetDiscountForSUPriceVatExecute()
{
    Line.UnitSalePrice = Line.SupplierUnitPriceVAT;
    Update();
}

void TCalculatorRow::acAddGS1BarcodeExecute()
{
    FForm.ScanPack(Line);
}
