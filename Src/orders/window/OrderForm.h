#pragma once

#include "Src/core/files/KeptWork.h"
#include "Src/orders/lines/SupplierOrder.h"
#include "Src/orders/window/OrderWindow.h"

// An order to suppliers, of our articles. It can be put aside and taken up again; only confirming stores it.
class TOrderForm : public TOrderWindow {
    Q_OBJECT

public:
    ACTION(acShowTransferOrderArticlesList, "Спис&ък за Инт.", "");
    ACTION(acSaveToFile, "Запис на файл", "");
    ACTION(acLoadFromFile, "Зареди от файл", "");
    ACTION(acLoadArticlesWithSupplierCodes, "Зареди стоки с кодове към доставчици", "Ctrl+Alt+Shift+L");
    ACTION(acSend, "Изпра&ти", ""); // shown when an add-on can send
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "");
    ACTION(acClose, "&Затвори", "Esc");

    explicit TOrderForm(QWidget* Owner = nullptr);
    ~TOrderForm() override;

    // Opens an unfinished order, a stored one, or a new one with proposed goods. False when the user gave up.
    bool OpenOrder();

    const TSupplierOrder& Order() const { return FOrder; }

protected:
    std::vector<TWanted> Choose() override;
    void OpenCell(const QString& Field) override;
    void DoAfterShow() override;
    bool CloseQuery(int& Result) override;
    QString Refusal(const TOrderLine& Line) const override;
    void LinesGone(const QList<int>& StoredIDs) override;
    void Keep() override { FKept.Save(); }

private:
    bool TryRecover();
    bool SelectDocument();
    void ShowOrder();
    // False: others have changed it, and the user shall see that first.
    bool Store(const std::function<void()>& Save);
    bool Store()
    {
        return Store([this] { FOrder.Save(); });
    }
    QString FileFilter() const;
    void acShowTransferOrderArticlesListExecute();
    void acSaveToFileExecute();
    void acLoadFromFileExecute();
    void acLoadArticlesWithSupplierCodesExecute();
    void acSendExecute();
    void acOkExecute();
    void acCancelExecute();
    void acCloseExecute();

    TSupplierOrder FOrder;
    TKeptWork FKept;
    bool FIsDecided = false; // stored or given up: nothing is kept for later
    bool FAddsAtOnce = false;
};
