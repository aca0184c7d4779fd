#pragma once

#include "Src/orders/chain/ChainAddOn.h"

// An office orders for its sites: each writes its order to a file, and the office reads these into its own.
// The window shows for which site it orders.
class TSiteFiles : public TChainAddOn {
public:
    explicit TSiteFiles(TOrderForm& Window);

private:
    ACTION(acExportFromChainObject, "Експортирай файл за централни заявки", "");
    ACTION(acImportFromChainObject, "Импортирай файл от обект", "");

    QString Ending() const;
    QString Filter() const;
    void ChooseSite();
    void ShowSite() const;
    void TakeSite(const QString& Name);
    void acExportFromChainObjectExecute();
    void acImportFromChainObjectExecute();

    TAction* FSite = nullptr;
};
