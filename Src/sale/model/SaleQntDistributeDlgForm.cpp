#include "Src/sale/model/SaleQntDistributeDlgForm.h"

#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/sale/model/SaleItem.h"

#include <QApplication>
#include <QGridLayout>
#include <QLabel>
#include <QScrollBar>
#include <QToolButton>

namespace {

// Follows the order of TLotOrder, which is also that of the rows.
const QStringList LotCaptions{"Дата на дост.", "Срок на годност", "Цена", "Нал. количество", "Доставчик",
                              "Рафт",          "Партида"};

constexpr int LettersInColumn = 16;
constexpr int ColumnsInSight = 5;

} // namespace

TSaleQntDistributeDlgForm::TSaleQntDistributeDlgForm(TSaleItem& Line, QWidget* Owner)
    : TTVNForm("Разпределение по доставки", Owner), FLine(Line)
{
    FormStore.StoredProps = sfpLeft | sfpTop;
    FormStore.OnRestoreSettings = [this](TSettings& R) { RestoreOrder(R); };
    FormStore.OnStoreSettings = [this](TSettings& R) {
        QStringList Numbers;
        for (const TLotOrder Criterion : FOrder)
            Numbers += QString::number(Criterion);
        R.Write("SortMultiCriteria", Numbers.join(','));
    };
    FormStore.RestorePlacement(); // the order of the lots is needed also where the window does not show
    sbxLots->setWidgetResizable(true);
    sbxLots->setFocusPolicy(Qt::NoFocus);
    sbxLots->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
}

void TSaleQntDistributeDlgForm::RestoreOrder(TSettings& R)
{
    const QString Single = QString("0,%1").arg(R.Read("SortCriteria", 0));
    FOrder.clear();
    for (const QString& Text : R.Read("SortMultiCriteria", Single).split(',')) {
        const int Number = Text.toInt();
        if (Number >= 0 && Number < LotCaptions.size() && !FOrder.contains(TLotOrder(Number)))
            FOrder.append(TLotOrder(Number));
    }
    if (FOrder.isEmpty())
        FOrder = {loDeliveryDate};
}

bool TSaleQntDistributeDlgForm::Execute()
{
    FDistribution.LoadBatches(FOrder);
    FDistribution.Fill();
    const bool IsObvious =
        FDistribution.Lots().size() == 1 && AppOptions->AdvancedOptions()->HideQntDistributeDlgDirectSale();
    if (FLine.Quantity() > 0 && !IsObvious) {
        auto* Heading = new QLabel(
            QString("%1: %2 %3").arg(FLine.Article.CYR_NAME(), FLine.QuantityVisual(), FLine.Measure().Name));
        Heading->setStyleSheet("font-weight: bold");
        ShowLots();
        Lay({{Heading}, {sbxLots}, {acConfirm, acCancel}});
        adjustSize();
        FormStore.RestorePlacement(); // once more, now that the window has its size
        if (ShowModal() != mrOk)
            return false;
    }
    FDistribution.Apply();
    return FLine.Quantity() > 0;
}

void TSaleQntDistributeDlgForm::DoAfterShow()
{
    const auto First = std::ranges::find_if(FDistribution.Lots(), &TLot::Taken);
    if (First == FDistribution.Lots().end())
        return;
    TDVEdit* Edit = FQuantities[First - FDistribution.Lots().begin()];
    Edit->setFocus();
    Edit->selectAll();
}

void TSaleQntDistributeDlgForm::SortBy(TLotOrder Criterion, bool KeepOthers)
{
    if (!KeepOthers)
        FOrder = {Criterion};
    else if (!FOrder.removeOne(Criterion))
        FOrder.append(Criterion);
    if (FOrder.isEmpty())
        FOrder = {loDeliveryDate};
    FDistribution.LoadBatches(FOrder);
    FDistribution.FillAnew();
    ShowLots();
    DoAfterShow();
}

QToolButton* TSaleQntDistributeDlgForm::SortButton(TLotOrder Criterion)
{
    const qsizetype Place = FOrder.indexOf(Criterion);
    auto* Button = new QToolButton;
    Button->setObjectName(QString("btnSort%1").arg(Criterion));
    Button->setText(Place < 0 ? LotCaptions[Criterion]
                              : QString("%1 %2").arg(Place + 1).arg(LotCaptions[Criterion]));
    Button->setShortcut(QKeyCombination(Qt::ALT, Qt::Key(Qt::Key_1 + int(Criterion))));
    Button->setToolTip(QString("Подреди (Alt+%1). С Ctrl се добавя към подредбата.").arg(Criterion + 1));
    Button->setCheckable(true);
    Button->setChecked(Place >= 0);
    Button->setFocusPolicy(Qt::NoFocus);
    Button->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    connect(Button, &QToolButton::clicked, this, [this, Criterion] {
        Guarded([&] { SortBy(Criterion, QApplication::keyboardModifiers() == Qt::ControlModifier); });
    });
    return Button;
}

void TSaleQntDistributeDlgForm::ShowLots()
{
    // Deletes the old table later: the button that was clicked is part of it.
    if (QWidget* Old = sbxLots->takeWidget()) {
        for (TDVEdit* Edit : FQuantities)
            Edit->OnValueChanged = {};
        Old->deleteLater();
    }
    FQuantities.clear();

    auto* Sheet = new QWidget;
    auto* Table = new QGridLayout(Sheet);
    for (int Row = 0; Row < LotCaptions.size(); ++Row)
        Table->addWidget(SortButton(TLotOrder(Row)), Row, 0);
    Table->addWidget(new QLabel("Количество:"), int(LotCaptions.size()), 0);
    int Width = 0;
    for (qsizetype Index = 0; Index < FDistribution.Lots().size(); ++Index) {
        AddColumn(*Table, Index);
        if (Index < ColumnsInSight)
            Width = Table->sizeHint().width();
    }
    Table->setColumnStretch(Table->columnCount(), 1);
    sbxLots->setWidget(Sheet);
    const int Frame = 2 * sbxLots->frameWidth();
    sbxLots->setMinimumSize(Width + Table->spacing() + Frame,
                            Table->sizeHint().height() + sbxLots->horizontalScrollBar()->sizeHint().height() +
                                Frame);
    ShowQuantities();
}

void TSaleQntDistributeDlgForm::AddColumn(QGridLayout& Table, qsizetype Index)
{
    const TLot& Lot = FDistribution.Lots()[Index];
    QString Delivery = FormatDateTime("dd.mm.yyyy", Lot.DeliveryDate);
    if (AppOptions->ShowDeliveryNoInSaleQntDistribDialog())
        Delivery += QString(" / %1").arg(Lot.DeliveryNo);
    const QStringList Texts{Delivery,
                            FormatDateTime("dd.mm.yyyy", Lot.ExpiryDate),
                            Format("%m", {Lot.SalePrice}),
                            FLine.QuantityText(Lot.Available),
                            Lot.Supplier,
                            Lot.Shelf,
                            Lot.ParcelNo};

    const int Column = int(Index) + 1;
    const int Width = fontMetrics().horizontalAdvance('0') * LettersInColumn;
    for (int Row = 0; Row < Texts.size(); ++Row) {
        auto* Label = new QLabel(fontMetrics().elidedText(Texts[Row], Qt::ElideRight, Width));
        Label->setToolTip(Texts[Row]);
        if (Row == loSalePrice)
            Label->setStyleSheet("font-weight: bold");
        Table.addWidget(Label, Row, Column);
    }
    auto* Edit = new TDVEdit(etString);
    Edit->setObjectName(QString("edQuantity%1").arg(Index));
    Edit->setFixedWidth(Width);
    Edit->OnValueChanged = [this, Index](const QVariant&, const QVariant& Text) {
        Choose(Index, Text.toString());
    };
    Table.addWidget(Edit, int(Texts.size()), Column);
    FQuantities.append(Edit);
}

void TSaleQntDistributeDlgForm::ShowQuantities()
{
    for (qsizetype Index = 0; Index < FQuantities.size(); ++Index)
        FQuantities[Index]->SetValue(FLine.QuantityText(FDistribution.Lots()[Index].Taken));
}

void TSaleQntDistributeDlgForm::Choose(qsizetype Index, const QString& Text)
{
    int Quantity = 0; // stays 0 for text that can't be read
    ParseMeasuresQuantity(Text, Quantity, FLine.MeasureID(), FLine.Article.Measures());
    if (const int Remainder = FDistribution.Choose(Index, Quantity); Remainder != 0) {
        ShowErrorFmt(
            "Желаното количеството не е разпределено правилно! Има %s остатък, който не е разпределен. "
            "Ще бъде извършено автоматично разпределение!",
            {FLine.QuantityText(std::abs(Remainder))});
        FDistribution.FillAnew();
    }
    ShowQuantities();
}
