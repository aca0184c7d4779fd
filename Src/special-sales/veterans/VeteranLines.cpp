#include "Src/special-sales/veterans/VeteranLines.h"

#include "Library/Controls/TypedField.h"
#include "Src/core/codes/CodeChecks.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/sale/editor/VeteranChecks.h"
#include "Src/sale/entry/SaleLinesGrid.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/special-sales/veterans/Entitlement.h"

namespace {

// Diagnosis and days of therapy. The fields take longer texts than that, or the beginning of a barcode would
// pass for their value.
class TTherapyFields : public TLineFields {
    CONTROL(TTypedField, edPeriod, 200);
    CONTROL(TTypedField, edMKB, 200);

public:
    explicit TTherapyFields(TSaleItem& Line) : FLine(Line)
    {
        edPeriod->OnTyped = [this](const QString& Text) { TakePeriod(Text); };
        edMKB->OnTyped = [this](const QString& Text) { TakeDiagnosis(Text); };
        edPeriod->setAlignment(Qt::AlignRight);
        edPeriod->setFixedWidth(fontMetrics().horizontalAdvance('0') * 5);
        edMKB->setFixedWidth(fontMetrics().horizontalAdvance('0') * 7);
        Lay({{"за", edPeriod, "дни", "МКБ:", edMKB}});
        setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    }

    void Refresh() override
    {
        edPeriod->Show(FLine.HasArticle() ? QString::number(FLine.Period()) : QString());
        edMKB->Show(FLine.MKB());
    }
    void Revert() override
    {
        edPeriod->Revert();
        edMKB->Revert();
    }
    QWidget* EnterStop() const override { return edPeriod; }

private:
    void TakePeriod(const QString& Text)
    {
        bool IsNumber = true;
        const int Days = Text.isEmpty() ? 0 : Text.toInt(&IsNumber);
        if (!IsNumber || Days > 999)
            throw EError(Format("\"%s\" не е брой дни. Въведете за колко дни е лечението.", {Text.left(20)}));
        FLine.SetPeriod(std::max(Days, 0));
        Refresh();
    }

    void TakeDiagnosis(const QString& Text)
    {
        if (Text.size() > 5)
            throw EError(
                Format("\"%s\" не е код по МКБ. Въведете до пет знака, например I25.1.", {Text.left(20)}));
        FLine.SetMKB(ReadTypedCode(Text, IsKnownMKB));
        Refresh();
    }

    TSaleItem& FLine;
};

TArticleRange PatientsList(const TSale& Sale)
{
    const TEntitlement Granted(Sale.Customer);
    return {GeneralOptions->Allow5BArtsOnlyForVetPrescr() ? Granted.Marker() : QString(), Granted.MeantFor()};
}

void FillInTherapy(TSaleItem& Line)
{
    if (Line.MKB().isEmpty())
        Line.SetMKB("Z00");
    if (Line.Period() == 0)
        Line.SetPeriod(Line.Article.PRESCRIPTION_PERIOD());
}

// Counts a new line in tablets where the pharmacy wants that. The quantity of a scanned pack stays the same.
void BeginVeteranLine(TSaleItem& Line)
{
    if (GeneralOptions->UseAtomicMeasureForVetSales() && Line.Article.HasAtomicMeasure())
        Line.SetMeasureID(Line.Article.AtomicMeasureID());
    FillInTherapy(Line);
}

void OfferFundsMaximum(TSaleItem& Line)
{
    TArticle Article;
    Article.LoadForNHIFDate(Line.Article.ID(), Line.Sale().SaleDate().date());
    QList<TDeliverySale*> TooDear;
    for (TDeliverySale& Part : Line.DeliverySales)
        if (IsAboveFundsMaximum(Part, Article))
            TooDear << &Part;
    if (TooDear.isEmpty() || Article.MAX_PRICE() <= 0 ||
        !Confirm(Format("Продажната цена на %s \r\nе по-висока от максималната според НЗОК - %.2f!\r\n"
                        "Желаете ли да бъде ограничена автоматично до максималната?",
                        {Article.NZOK_CODE() + " - " + Article.CYR_NAME(), Article.MAX_PRICE()})))
        return;
    for (TDeliverySale* Part : TooDear)
        Part->SetUnitSalePrice(Article.MAX_PRICE());
}

} // namespace

TEntryRules VeteranEntryRules()
{
    return {.Range = PatientsList,
            .Fields = [](TSaleItem& Line) { return new TTherapyFields(Line); },
            .Begun = BeginVeteranLine,
            .Joins =
                [](TSaleItem& Line) {
                    FillInTherapy(Line);
                    OfferFundsMaximum(Line);
                },
            .RepeatsInSaleMeasure = GeneralOptions->UseAtomicMeasureForVetSales(),
            .HidesBlockedMeasures = false,
            .TakesFromFundStore = false};
}

TSaleLinesGrid* NewVeteranLinesGrid(TSale& Sale)
{
    auto* Grid =
        new TSaleLinesGrid(Sale, {
                                     {"ARTICLE_ID", "Код", 4},
                                     {"MKB", "МКБ", 5},
                                     {"PERIOD", "Период", 7, R"(##0 "дни")", Aligned(Qt::AlignCenter)},
                                     {"NZOK_CODE", "НЗОК Код", 6},
                                     {"ARTICLE_NAME", "Наименование", 24, Optional(false)},
                                     {"QUANTITY_VISUAL", "Кол.", 4, Aligned(Qt::AlignCenter)},
                                     {"MEASURE_NAME", "Мярка", 8},
                                     {"TOTAL_PRICE", "Обща стойност", 8, "0.00"},
                                     {"SALE_PRICE_WITH_POS_TO", "Ед. цена", 6, "0.00"},
                                     {"PATIENT_TOTAL", "Сума пац.", 6, "0.00"},
                                     {"RZOK_TOTAL", "От РЗОК", 6, "0.00"},
                                 });
    Grid->OnCell = [PaintMarks = Grid->OnCell](TGridCell& Cell) {
        PaintMarks(Cell);
        if (!Cell["IS_STORNED"].toBool())
            return;
        Cell.Background = QColor(184, 47, 27);
        Cell.Colour = Qt::white;
        Cell.Font.setBold(true);
        Cell.Font.setStrikeOut(true); // the colour of the current line hides any other
    };
    return Grid;
}
