#include "Src/orders/internet/InternetColours.h"

#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QListWidget>

namespace {

const QStringList PromotionFields{"SUPPL_AKCIQ_QUANTITY", "SUPPL_AKCIQ_DISCOUNT", "SUPPL_AKCIQ_REBATE"};
const QColor TakesPart(165, 216, 110);

bool NamesDiffer(const QString& A, const QString& B, int Letters)
{
    const QString First = A.trimmed().toUpper(), Second = B.trimmed().toUpper();
    const qsizetype Count = std::min({First.size(), Second.size(), static_cast<qsizetype>(Letters)});
    return First.left(Count) != Second.left(Count);
}

class TLegendForm : public TTVNForm {
public:
    TLegendForm(const std::vector<TOrderColour>& Colours, QWidget* Owner) : TTVNForm("Легенда", Owner)
    {
        setObjectName("OrderLegend");
        for (const TOrderColour& Colour : Colours) {
            if (Colour.Caption.isEmpty())
                continue;
            auto* Item = new QListWidgetItem(Colour.Caption, List);
            if (Colour.Background.isValid())
                Item->setBackground(Colour.Background);
            Item->setForeground(Colour.Colour.isValid() ? Colour.Colour : QColor(Qt::black));
            QFont Font = List->font();
            Font.setBold(Colour.IsBold);
            Item->setFont(Font);
        }
        Lay({{List}, {acClose}});
        List->setMinimumWidth(List->sizeHintForColumn(0) + 2 * List->frameWidth());
        resize(minimumSizeHint().width(), fontMetrics().height() * 16);
    }

private:
    CONTROL(QListWidget, List);
    ACTION(acClose, "&Затвори", "Esc");
    void acCloseExecute() { CloseWith(mrOk); }
};

} // namespace

std::vector<TOrderColour> InternetColours(TDeliveryKind Store, const std::function<bool()>& ComparesFundCodes,
                                          bool KnowsStock, bool AsksStock)
{
    const bool MarksExpiry = AppOptions->AutoOrderMarkArticlesWithSoonerExpiryDate();
    const int Days = AppOptions->AutoOrderArticleIsWithExpiryDateWhenUnderOrEqualInDays();
    const QDate Today = N18Date();
    const auto Promotes = [](const TOrderLine& Line) {
        return Line.Offer.ShownStepFor(Line.Ordered) != nullptr;
    };
    return {
        {.If =
             [=](const TOrderLine& Line) {
                 return MarksExpiry && Line.Offer.Expiry.isValid() && Today.daysTo(Line.Offer.Expiry) <= Days;
             },
         .Background = QColor(40, 157, 233),
         .Caption =
             QString("Стоки с партиди със срок на годност, изтичащ след по-малко от %1 дни").arg(Days)},
        {.If =
             [=](const TOrderLine& Line) {
                 return Line.Offer.InTargetAction || (KnowsStock && !Line.Offer.PromotionText.isEmpty());
             },
         .Background = TakesPart,
         .Colour = Qt::black,
         .Caption = KnowsStock ? "Стоката участва в акция / таргет-акция" : "Стоката участва в таргет-акция"},
        {.If =
             [=](const TOrderLine& Line) {
                 return (KnowsStock || AsksStock) && !Line.Offer.Code.isEmpty() && !Line.Offer.InStock;
             },
         .Background = NotAskedYet,
         .Colour = Qt::black,
         .Caption = KnowsStock || AsksStock ? "С непроверена наличност в склада" : ""},
        {.If = [](const TOrderLine& Line) { return Line.Offer.InStock == false; },
         .Background = QColor(184, 47, 27),
         .Colour = Qt::white,
         .IsBold = true,
         .Caption = "Стоката не е налична в склада"},
        {.If = [](const TOrderLine& Line) { return Line.Offer.InTargetAction; },
         .Fields = {"SUPPL_ARTICLE_NAME"},
         .Background = TakesPart,
         .Colour = Qt::black},
        {.If = Promotes,
         .Fields = PromotionFields,
         .Background = IsReached,
         .Colour = Qt::black,
         .Caption = "Стоката е в акция"},
        {.If = [](const TOrderLine& Line) { return Line.Offer.StepFor(Line.Ordered) != nullptr; },
         .Fields = {"QUANTITY_ORDERED"},
         .Background = IsReached,
         .Colour = Qt::black},
        {.If = [](const TOrderLine& Line) { return Line.Offer.StepCount() > 1; },
         .Fields = PromotionFields,
         .Colour = Qt::blue,
         .IsBold = true},
        {.If = [](const TOrderLine& Line) { return Line.Article.Left == 0; },
         .Fields = {"QUANTITY_LEFT"},
         .Background = NothingThere,
         .Colour = Qt::black},
        {.If =
             [=](const TOrderLine& Line) {
                 return Store != dkNZOK && NamesDiffer(Line.Offer.Name, Line.Article.Name, 4);
             },
         .IsBold = true,
         .Caption = "Наименованията се различават: проверете кода на съответствие"},
        {.If =
             [=](const TOrderLine& Line) {
                 return Line.Offer.Code.isEmpty() || (ComparesFundCodes() && Line.HasOtherFundCode());
             },
         .Background = NothingThere,
         .Colour = Qt::black,
         .Caption = "Стоката няма указан код на съответствие или НЗОК кодовете не съвпадат"},
        {.If = [](const TOrderLine& Line) { return Line.Offer.OnlyByPhone; },
         .Background = QColor(255, 51, 51),
         .Colour = Qt::black,
         .Caption = "Стоката не може да се поръчва по интернет"},
    };
}

void ShowLegend(const std::vector<TOrderColour>& Colours, QWidget* Owner)
{
    TLegendForm(Colours, Owner).ShowModal();
}
