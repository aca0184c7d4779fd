#include "Src/orders/catalogues/PromotionsForm.h"

#include "Library/DVObjectDataSet/CurrentObject.h"
#include "Platform/forms/EnterKey.h"
#include "Src/orders/lines/OrderLine.h"

namespace {

const QColor ReachedColour(180, 255, 70), DailyColour(255, 170, 170), ExclusiveColour(0, 255, 0);

std::vector<TObjectColumn<TPromoted>> PromotedFields(int Steps)
{
    std::vector<TObjectColumn<TPromoted>> Columns{
        {"IS_MARKED", &TPromoted::IsMarked,
         [](TPromoted& Row, const QVariant& Is) { Row.Mark(Is.toBool()); }},
        {"QUANTITY_ORDERED", &TPromoted::Ordered,
         [](TPromoted& Row, const QVariant& Typed) { Row.Order(Typed.toInt()); }},
        {"ID", &TPromoted::Code, 50},
        {"NZOK_CODE", &TPromoted::NZOKCode, 10},
        {"NAME", &TPromoted::Name, 255},
        {"PRICE", &TPromoted::Price},
        {"NZOK_PRICE", &TPromoted::FundPrice},
        {"PRODUCER_NAME", &TPromoted::Producer, 255},
        {"IS_IN_TARGET_ACTION", &TPromoted::InTargetAction}};
    for (int At = 0; At < Steps; ++At) {
        const auto Of = [At](auto TPromotionStep::*Term) {
            return [=](const TPromoted& Row) {
                return At < std::ssize(Row.Steps) && Row.Steps[At].From > 0
                           ? std::optional(Row.Steps[At].*Term)
                           : std::nullopt;
            };
        };
        const QString No = QString::number(At + 1);
        Columns.push_back({"QUANTITY" + No, Of(&TPromotionStep::From)});
        Columns.push_back({"PERCENT_DISCOUNT" + No, Of(&TPromotionStep::Discount)});
        Columns.push_back({"REBATE_DISCOUNT" + No, Of(&TPromotionStep::FreePacks)});
        Columns.push_back({"REBATE_ARTICLE_NAME" + No, Of(&TPromotionStep::FreeArticle), 200});
    }
    return Columns;
}

TGridColumns PromotedColumns(const TPromotedChoice& Choice)
{
    const bool IsFund = Choice.Store == dkNZOK, IsRefusals = Choice.What == EPromoted::DeliveredRefusals;
    TGridColumns Columns{
        {"IS_MARKED", "Поръчай", 8, CheckBox(), Editable()},
        {"QUANTITY_ORDERED", "Поръчано кол.", 9, Editable(), Coloured(QColor(255, 255, 225))},
        {"ID", Choice.IsDistributor ? "Код Орвел" : "Код", 9},
        {"NZOK_CODE", "Код по ЗОК", 8},
        {"NAME", "Наименование", 40, Count("0 стоки|1 стока")},
        {"PRICE", "Цена", 9, "0.00", Hidden(IsRefusals && IsFund)},
        {"NZOK_PRICE", "Цена НЗОК", 9, "0.00", Hidden(IsRefusals && !IsFund)}};
    for (int Step = 1; Step <= Choice.Steps() && !IsRefusals; ++Step) {
        const QString No = QString::number(Step), Title = Choice.IsDistributor ? "Акция " + No : "Акция";
        Columns.push_back({"QUANTITY" + No, Title + "|Кол.", 6});
        Columns.push_back({"PERCENT_DISCOUNT" + No, Title + "|ТО %", 6, "0.##"});
        Columns.push_back({"REBATE_DISCOUNT" + No, Title + "|Бр. рабат", 6});
        Columns.push_back({"REBATE_ARTICLE_NAME" + No, Title + "|Стока рабат", 14});
    }
    if (!Choice.IsDistributor)
        Columns.push_back({"PRODUCER_NAME", "Производител", 18});
    if (!Choice.IsDistributor && !IsRefusals)
        Columns.push_back({"IS_IN_TARGET_ACTION", "Таргет акция", 8, CheckBox()});
    return Columns;
}

} // namespace

TPromotionsForm::TPromotionsForm(const TPromotedChoice& Choice, std::vector<TPromoted> Goods, QWidget* Owner)
    : TGridForm(Choice.What == EPromoted::Promotions          ? "Стоки в акция"
                : Choice.What == EPromoted::DeliveredRefusals ? "Доставени откази"
                                                              : "Топ предложения",
                Owner),
      FGoods(PromotedFields(Choice.Steps()))
{
    setObjectName(QString(Choice.IsDistributor ? "AkciqOrvelDialog" : "SupplierPromoDialog") +
                  (Choice.What == EPromoted::Promotions          ? ""
                   : Choice.What == EPromoted::DeliveredRefusals ? "DelDenials"
                                                                 : "TopOffers"));
    for (TPromoted& Each : Goods)
        FGoods.Add(std::make_unique<TPromoted>(std::move(Each)));
    for (const TGridColumn& Column : PromotedColumns(Choice))
        dgrArticles->AddColumn(Column);
    dgrArticles->SetDataSet(&FView);
    FView.Open(FGoods);
    dgrArticles->OnCell = [this](TGridCell& Cell) {
        const TPromoted& Row = *ObjectAt(FGoods, FView, Cell.Row);
        if (Row.IsExclusive || Row.IsDaily)
            Cell.Background = Row.IsExclusive ? ExclusiveColour : DailyColour;
        const QString Reached = QString::number(Row.ReachedStep());
        if ((Cell.Is("PERCENT_DISCOUNT" + Reached) || Cell.Is("REBATE_DISCOUNT" + Reached)) &&
            Cell[Cell.Column.Field].toDouble() > 0)
            Cell.Background = ReachedColour;
    };
    FView.BeforePost = [this] {
        if (FView["QUANTITY_ORDERED"].AsInteger() > MaxOrdered)
            throw EError(QString("Не може да се поръчат повече от %1 опаковки.").arg(MaxOrdered));
    };
    const bool HasText = !Choice.IsDistributor && Choice.What == EPromoted::Promotions;
    ServeGrid(dgrArticles);
    lblPromoInfo->setWordWrap(true);
    lblPromoInfo->setVisible(HasText);
    Lay({{Toolbar({acCheckAll, acUncheckAll, nullptr, acFilter, acColumns, acExport, acPrint})},
         {dgrArticles},
         {lblPromoInfo},
         {acClose}});
    if (HasText) {
        FTextTimer.setSingleShot(true);
        FTextTimer.callOnTimeout(this, &TPromotionsForm::ShowPromotion);
        connect(&FView, &TDataSet::Scrolled, this, [this] { FTextTimer.start(100); });
        ShowPromotion();
    }
    FitToColumns();
    FormStore.RestorePlacement();
    dgrArticles->SetCurrentField("QUANTITY_ORDERED");
    dgrArticles->setFocus();
}

bool TPromotionsForm::KeyPreview(QKeyEvent& Key)
{
    if (TGridForm::KeyPreview(Key))
        return true;
    if (!IsPlainEnter(Key) || !dgrArticles->hasFocus() || dgrArticles->CurrentField() != "IS_MARKED")
        return false;
    if (TPromoted* Row = CurrentObject(FGoods, FView)) {
        Row->Mark(!Row->IsMarked);
        RefreshInPlace(FView);
    }
    return true;
}

// Marks the rows that the filter shows.
void TPromotionsForm::MarkAll(bool Is)
{
    FView.CheckBrowse();
    for (int Row = 0; Row < FView.KnownRows(); ++Row)
        ObjectAt(FGoods, FView, Row)->Mark(Is);
    RefreshInPlace(FView);
}

void TPromotionsForm::ShowPromotion()
{
    const TPromoted* Row = CurrentObject(FGoods, FView);
    QString Text = Row ? Row->Text : QString();
    Text.replace("&lt;br&gt;", "\n").replace("<br>", "\n");
    lblPromoInfo->setText("Информация за акцията: " + Text);
    lblPromoInfo->setToolTip(Text);
}

void TPromotionsForm::acCloseExecute()
{
    FView.CheckBrowse();
    CloseWith(mrOk);
}

std::vector<TWanted> TPromotionsForm::Marked()
{
    FView.SetFilter(TRowFilter()); // marked rows count also when the filter hides them
    std::vector<TWanted> Wanted;
    for (int At = 0; At < FView.KnownRows(); ++At) {
        const TPromoted& Row = *ObjectAt(FGoods, FView, At);
        if (Row.IsMarked)
            Wanted.push_back({.Code = Row.Code, .Quantity = Row.Ordered});
    }
    return Wanted;
}
