#pragma once

#include "Src/core/files/KeptWork.h"
#include "Src/orders/distributor/SendOrders.h"
#include "Src/orders/internet/OrderChannel.h"
#include "Src/orders/params/OrderParamsForm.h"
#include "Src/orders/window/OrderWindow.h"

#include <QToolButton>

class QToolButton;

// What the windows of different suppliers don't have in common.
struct TInternetOrderRules {
    QString Name; // of the window, under which its settings are kept
    int SupplierID = 0;
    QString SupplierName;
    QString Site = {};  // of the chain, in whose name it is made; empty: our own
    EOrderKind Kind = EOrderKind::Distributor;
    QString KeptFile =
        {}; // where an unfinished order waits, or beside it; empty: it is given up after a question
    bool HasSteps = true;  // promotions with columns of their own
    bool GivesProforma = true;
    bool KnowsStock = false;          // his catalogue tells what he has; else it is asked, or not known
    bool AsksStock = false;           // of his server, while the order is made
    bool HasCatalogueService = false; // from which his catalogue is refreshed
    bool MayBeSeveral = false;        // divided by the pharmacy's limits
    bool ChecksDuplicates = true;     // a fund code on two lines
    std::function<bool(TInternetOrder& Order)> ChooseDelivery = {}; // false: the user gave up
    std::function<void(const TOrderAnswer& Answer, bool IsProforma)> ShowAnswer = {};
    std::function<std::vector<TWanted>(const QString& FileName, QStringList& Unreadable)> ReadSentOrder = {};
};

// An order to one supplier, of what he offers: its lines know his prices, promotions and stock, and it is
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
    ACTION(acSendOrder, "И&зпрати", "Ctrl+Return");
    ACTION(acProforma, "Проформа", "");
    ACTION(acCancel, "Откажи", "");
    ACTION(acClose, "&Затвори", "Esc");

    TInternetOrderForm(const TInternetOrderRules& Rules, std::unique_ptr<TOrderChannel> Channel,
                       QWidget* Owner = nullptr);
    ~TInternetOrderForm() override { dgrOrder->DataSet()->disconnect(this); } // the lines go before their view

    // Each opens the order from one source; false when there is none, or the user gave up.
    bool OpenKept();
    bool OpenProposed();
    bool OpenFile(const QString& FileName, TDeliveryKind Store); // of another program
    void OpenEmpty(TDeliveryKind Store);
    // An order that the supplier has; it can only be looked at.
    void OpenSent(const TOrderParams& Params, const std::vector<TWanted>& Sent,
                  const std::vector<Currency>& Prices);
    bool IsBegun() const { return FCatalogue != nullptr; }

    TInternetOrder& Order() { return FOrder; }
    const TInternetOrderRules& Rules() const { return FRules; }
    void ShowOrder(int Index);                    // of several
    bool TakesFile() const { return FTakesFile; } // which has divided its lines already

protected:
    std::vector<TWanted> Choose() override;
    QString Refusal(const TOrderLine& Line) const override;
    void OpenCell(const QString& Field) override;
    QString InfoOf(const QString& Field, const TOrderLine& Line) const override;
    void ArticleEdited(TOrderLine& Line) override;
    bool CloseQuery(int& Result) override;
    void Keep() override; // in its file, for later
    void TakeBack(const std::vector<TOrderLine*>& Added) override;

private:
    void LayOut();
    void Begin(); // the order is there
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
    QHash<QString, QString> FHints; // of promotions, by code
    std::optional<TKeptWork> FKept;
    QToolButton* FFiles = nullptr;
    bool FIsDecided = false; // sent or given up
    bool FIsSent = false;    // it was opened as such
    bool FTakesFile = false;
};
