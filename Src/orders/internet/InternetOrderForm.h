#pragma once

#include "Src/core/files/KeptWork.h"
#include "Src/orders/distributor/SendOrders.h"
#include "Src/orders/internet/OrderChannel.h"
#include "Src/orders/params/OrderParamsForm.h"
#include "Src/orders/window/OrderWindow.h"

#include <QToolButton>

class QToolButton;

// What differs between the windows of suppliers.
struct TInternetOrderRules {
    QString Name; // the window's name, under which its settings are kept
    int SupplierID = 0;
    QString SupplierName;
    QString Site = {}; // the site of the chain in whose name the order is made; empty for our own
    EOrderKind Kind = EOrderKind::Distributor;
    QString KeptFile = {}; // where an unfinished order waits; empty when it is given up after a question
    bool HasSteps = true;  // promotions have columns of their own
    bool GivesProforma = true;
    bool KnowsStock = false;          // the supplier's catalogue tells what he has in stock
    bool AsksStock = false;           // his server is asked for it while the order is made
    bool HasCatalogueService = false; // his catalogue is refreshed from a service
    bool MayBeSeveral = false;        // the pharmacy's limits divide an order into several
    bool ChecksDuplicates = true;     // a fund code must not stand on two lines
    std::function<bool(TInternetOrder& Order)> ChooseDelivery = {}; // false: the user gave up
    std::function<void(const TOrderAnswer& Answer, bool IsProforma)> ShowAnswer = {};
    std::function<std::vector<TWanted>(const QString& FileName, QStringList& Unreadable)> ReadSentOrder = {};
};

// An order to one supplier, of goods that he offers: its lines know his prices, promotions and stock. It is
// sent from here.
class TInternetOrderForm : public TOrderWindow {
    Q_OBJECT

public:
    CONTROL(QCheckBox, cbCheckNZOK, "Провери по НЗОК код");
    CONTROL(QCheckBox, cbWithDueRabat, "Вземи от дължим рабат");
    ACTION(acGetSupplierCode, "Код на съотв.", "F6");
    ACTION(acDeliveredDenials, "Дост. откази", "");
    ACTION(acGenerateOrderFromDenials, "&Откази към заявка", "");
    ACTION(acShowLegend, "Легенда", "");
    ACTION(acExportImport, "Експорт/Импорт", "");
    ACTION(acSaveToFile, "Запис във файл", "");
    ACTION(acLoadFromFile, "Зареждане от файл", "");
    ACTION(acLibFileImport, "Изпратена заявка", "");
    ACTION(acSendOrder, "Изпра&ти", "Ctrl+Return");
    ACTION(acProforma, "Проформа", "");
    ACTION(acCancel, "Откажи", "");
    ACTION(acClose, "&Затвори", "Esc");

    TInternetOrderForm(const TInternetOrderRules& Rules, std::unique_ptr<TOrderChannel> Channel,
                       QWidget* Owner = nullptr);
    ~TInternetOrderForm() override { dgrOrder->DataSet()->disconnect(this); } // lines go before their view

    // These open the order from one source each. False when there is none, or the user gave up.
    bool OpenKept();
    bool OpenProposed();
    bool OpenFile(const QString& FileName, TDeliveryKind Store); // a file of another program
    void OpenEmpty(TDeliveryKind Store);
    // Shows an order that the supplier has. It can't be changed.
    void OpenSent(const TOrderParams& Params, const std::vector<TWanted>& Sent,
                  const std::vector<Currency>& Prices);
    bool IsBegun() const { return FCatalogue != nullptr; }

    TInternetOrder& Order() { return FOrder; }
    const TInternetOrderRules& Rules() const { return FRules; }
    void ShowOrder(int Index); // shows one of several
    bool TakesFile() const { return FTakesFile; } // lines are coming from a file

protected:
    std::vector<TWanted> Choose() override;
    QString Refusal(const TOrderLine& Line) const override;
    void OpenCell(const QString& Field) override;
    QString InfoOf(const QString& Field, const TOrderLine& Line) const override;
    void ArticleEdited(TOrderLine& Line) override;
    bool CloseQuery(int& Result) override;
    void Keep() override; // keeps the order in its file, for later
    void TakeBack(const std::vector<TOrderLine*>& Added) override;

private:
    void LayOut();
    void Begin(); // call it once the order is loaded
    void HintPromotions();
    void ReadFile(const QString& FileName);
    QStringList AddFiled(const std::vector<TWanted>& Wanted);
    void RemoveEmptied();
    void RenewOffer(TOrderLine& Line, const std::vector<TOffer>& Offers);
    bool Send();
    bool SendSeveral(ESendMode Mode);
    void DropKept();
    bool HasUnsent() const;
    QString Title() const;
    void RebateTicked(bool Is);
    void acGetSupplierCodeExecute();
    void acDeliveredDenialsExecute();
    void acGenerateOrderFromDenialsExecute();
    void acShowLegendExecute();
    void acExportImportExecute() { FFiles->showMenu(); }
    void acSaveToFileExecute();
    void acLoadFromFileExecute();
    void acLibFileImportExecute();
    void acSendOrderExecute();
    void acProformaExecute();
    void acCancelExecute();
    void acCloseExecute();

    const TInternetOrderRules FRules;
    const std::unique_ptr<TOrderChannel> FChannel;
    TInternetOrder FOrder;
    QHash<QString, QString> FHints; // texts about promotions, by code
    std::optional<TKeptWork> FKept;
    QToolButton* FFiles = nullptr;
    bool FIsDecided = false; // sent or given up
    bool FIsSent = false;    // the window shows an order that was sent before
    bool FTakesFile = false;
};
