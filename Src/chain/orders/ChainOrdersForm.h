#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Platform/data/MemTable.h"
#include "Src/shared-ui/lists/GridForm.h"
#include "Src/WS/chain/service/ChainService.h"

// From when on the service knows a value of an order: always, once somebody has decided about it, once goods
// were sent, or never.
enum class EOrderState { Any, Handled, Served, Never };

// The column's field has the name of the service's attribute, in capitals.
struct TChainOrderColumn {
    TGridColumn Column;
    TFieldType Type;
    EOrderState Since = EOrderState::Any;
};

struct TOrderColours {
    QColor Background = {}, Text = {};
};
constexpr QRgb RefusedOrderColour = qRgb(184, 47, 27), ServedOrderColour = qRgb(0, 164, 138),
               InfoTipColour = qRgb(255, 255, 225);

// One kind of order that comes through the chain.
struct TChainOrdersInfo {
    QString Name, Caption;
    QString Element; // what the reply calls an order
    QString Container = "items", StatusAttribute = "order_status_id";
    QList<TOrderColours> Colours = {{}, {InfoTipColour}, {}, {RefusedOrderColour, Qt::white}}; // by status
    QDateTime (TChainValues::*ReadDate)(const QString& Name) const = &TChainValues::Written;
    TChainReply (*Ask)(const QDateTime& From, const QDateTime& To, int No);
    std::vector<TChainOrderColumn> Columns;
    std::function<void(TMemTable& Orders)> Complete = [](TMemTable&) {}; // adds what is known here
    std::function<bool(TDataSet& Order)> MayOpen = [](TDataSet&) { return true; };
    std::function<void(TDataSet& Order)> Open;
};

// The orders of a period, as the chain's service knows them.
class TChainOrdersForm : public TGridForm {
    Q_OBJECT
    CONTROL(TDVObjectDateTimePicker, dtpFrom);
    CONTROL(TDVObjectDateTimePicker, dtpTo, TSince(dtpFrom));
    CONTROL(TGrid, dgrOrders);
    ACTION(acRefresh, "&Опресни", "F11");
    ACTION(acPreview, "&Преглед", "");
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TChainOrdersForm(const TChainOrdersInfo& Info);

protected:
    void DoAfterShow() override;
    void OpenRow() override { acPreview->Execute(); }

private:
    void PaintStatus(TGridCell& Cell) const;
    void acRefreshExecute();
    void acPreviewExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    const TChainOrdersInfo FInfo;
    TMemTable FOrders;
    bool FIsAsked = false;
};
