#pragma once

#include "Src/shared-ui/forms/ScanWatch.h"
#include "Src/shared-ui/forms/TVNForm.h"
#include "Src/verification/codes/ProductInfo.h"
#include "Src/verification/commands/CommandType.h"

#include <QListWidget>

// The base of the windows that work with packs outside any document: each command for one pack, and a list
// of packs to be sent together. A window lays these out and says how the user chooses what they shall become.
class TPacksInHandForm : public TTVNForm {
    Q_OBJECT

protected:
    ACTION(acVerify, "ПРОВЕРКА", "F2");
    ACTION(acSupply, "ОТПУСКАНЕ", "F3");
    ACTION(acReactivate, "ВРЪЩАНЕ В ПРОДАЖБА", "");
    ACTION(acSample, "МОСТРА", "");
    ACTION(acDestroy, "БРАК", "");
    ACTION(acDecommission, "ИЗВЕЖДАНЕ ОТ ПРОДАЖБА", "");
    CONTROL(QListWidget, lstCodes);
    ACTION(acAdd, "&Добави", "F5");
    ACTION(acDelete, "&Изтрий", "F8");
    ACTION(acSend, "И&зпрати", "F10");
    ACTION(acClose, "З&атвори", "Esc");

    enum EBulkType { Verify, Supply, Decommission, Reactivate };

    struct TDecommissionType {
        const char* Name;
        const char* ShortName;
        TProductState State;
    };
    static const QList<TDecommissionType>& DecommissionTypes();

    explicit TPacksInHandForm(const QString& Caption);

    virtual TProductState AskDecommissionState() = 0; // unknown when the user gave up
    virtual EBulkType BulkType() const = 0;
    virtual TProductState BulkDecommissionState() const = 0;

    virtual bool MayBegin() { return true; }
    virtual void Stored(bool IsBulk, int OperationID) {}

    bool KeyPreview(QKeyEvent& Key) override; // a scan verifies its pack, or adds it after others

private:
    void acVerifyExecute() { RunSingleEMVSOperation(ctVerify); }
    void acSupplyExecute() { RunSingleEMVSOperation(ctSupply); }
    void acReactivateExecute() { RunSingleEMVSOperation(ctReactivate); }
    void acSampleExecute() { RunSingleEMVSOperation(ctDecommission, psSample); }
    void acDestroyExecute() { RunSingleEMVSOperation(ctDecommission, psDestroyed); }
    void acDecommissionExecute();
    void acAddExecute() { AddPack(); }
    void acDeleteExecute();
    void acSendExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    void RunSingleEMVSOperation(TCommandType Command, TProductState State = psUnknown,
                                const QString& Barcode = {});
    void AddPack(const QString& Barcode = {});
    void LeaveButton();
    void CopyCodes();

    QList<TProductInfo> FPacks; // the packs of the list
    TScanWatch FScanner;
    bool FIsAdding = false; // the next scan joins the list, too
};
