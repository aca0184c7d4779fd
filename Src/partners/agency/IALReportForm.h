#pragma once

#include "Src/partners/agency/AgencySettings.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QLabel>

// The report to the drug agency: what is still to be sent of a period, what keeps it back, and the way to
// each of these.
class TIALReportForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QLabel, panPeriod);
    CONTROL(QLabel, panSendReportDescription);
    CONTROL(QLabel, panParcelsDataCheck);
    CONTROL(QLabel, panDataCheck);
    CONTROL(QLabel, panErrorTransactionsReport);
    CONTROL(QLabel, panIALNomenclature);

public:
    ACTION(acChangePeriod, "ПРО&МЯНА", "");
    ACTION(acSend, "&ИЗПРАТИ", "");
    ACTION(acCheckParcels, "ПРОВЕРКА НА ЛИПСВАЩИ ДАННИ ЗА &ПАРТИДИ", "");
    ACTION(acCheckData, "ПРОВЕРКА НА ДАННИ - &КЛИЕНТИ / ДОСТАВЧИЦИ", "");
    ACTION(acShowErrors, "ПР&ОБЛЕМНИ ТРАНЗАКЦИИ", "");
    ACTION(acNomenclature, "&НОМЕНКЛАТУРА СТОКИ ( ИАЛ )", "");
    ACTION(acSettings, "НА&СТРОЙКИ", "");
    ACTION(acExport, "&ЕКСПОРТ", "");
    ACTION(acClose, "&ЗАТВОРИ", "Esc");

    explicit TIALReportForm(const TSespaPeriod& Period, QWidget* Owner = nullptr);

protected:
    void DoAfterShow() override;

private:
    enum ESection { seSend, seParcels, sePartners, seErrors, seNomenclature };

    void SetPeriod(const TSespaPeriod& Period);
    void RefreshSections(std::initializer_list<ESection> Sections);
    void RefreshSection(ESection Section);
    void ShowNomenclatureState();
    void OfferUpdate();
    bool MaySend();
    bool ReportZeroDays(); // false when the user doesn't want to

    void acChangePeriodExecute();
    void acSendExecute();
    void acCheckParcelsExecute();
    void acCheckDataExecute();
    void acShowErrorsExecute();
    void acNomenclatureExecute();
    void acSettingsExecute() { ShowSespaSettings(); }
    void acExportExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    TSespaPeriod FPeriod;
    bool FIsOffered = false;
};

// Opens it as a child of the main window.
void ShowIALReportForm(const TSespaPeriod& Period);
