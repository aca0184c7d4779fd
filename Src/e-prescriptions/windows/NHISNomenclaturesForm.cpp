#include "Src/e-prescriptions/windows/NHISNomenclaturesForm.h"

#include "Platform/forms/Guard.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/e-prescriptions/dispensing/Pharmacist.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/e-prescriptions/messages/NHISCodes.h"

TNHISNomenclaturesForm::TNHISNomenclaturesForm() : TGridForm("Номенклатури (НЗИС)"), FCodes(CreateQuery({}))
{
    for (const TNHISNomenclatureInfo& Info : NHISNomenclatures)
        cbxNomenclature->addItem(Info.Name + " " + Info.Title);
    cbxNomenclature->setCurrentIndex(nnMedicines);
    connect(cbxNomenclature, &QComboBox::currentIndexChanged, this,
            [this] { Guarded([this] { LoadCodes(); }); });
    LoadCodes();
    dgrCodes->SetDataSet(FCodes.get());
    ServeGrid(dgrCodes);
    Lay({{"Номенклатура:", cbxNomenclature}, {dgrCodes}, {acDownload, acFilter, acExport, acPrint, acClose}});
    FitToColumns();
}

void TNHISNomenclaturesForm::LoadCodes()
{
    const TNHISNomenclatureInfo& Info = NHISNomenclatures[cbxNomenclature->currentIndex()];
    FCodes->Close();
    FCodes->SetSql(QString("SELECT KEY_DATA, DATA1, DATA2, %1 DATA3 FROM %2 ORDER BY KEY_DATA")
                       .arg(Info.HasFundCode ? "DATA3" : "''", Info.Table()));
    FCodes->Open();
}

void TNHISNomenclaturesForm::acDownloadExecute()
{
    const int Count = DownloadNHISNomenclature(TNHISNomenclature(cbxNomenclature->currentIndex()),
                                               EnsureNHISPharmacistData().UIN);
    LoadCodes();
    ShowInfo(Format("Номенклатурата е обновена. Брой кодове: %d", {Count}));
}

TForm* NewNHISNomenclaturesForm()
{
    return new TNHISNomenclaturesForm;
}
