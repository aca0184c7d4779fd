#include "Src/nomenclatures/distributor/ArticleOrvelNomForm.h"

#include "Platform/forms/FileDialogs.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/distributor/Catalogue.h"
#include "Src/nomenclatures/distributor/CatalogueRefresh.h"
#include "Src/reports/NomenclatureReport.h"
#include "Src/reports/Reports.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/forms/MainMenuMirror.h"
#include "Src/shared-ui/messages/ProgressMessage.h"

#include <QMenu>

TArticleOrvelNomForm::TArticleOrvelNomForm(QWidget* Owner)
    : TGridForm("Номенклатура на стоки (КВАРНЕЛ Фарма)", Owner), FArticles(CreateQuery(R"(
          SELECT AL.ID, AL.NZOK_CODE, AL.NAME, AL.BASE_PRICE, AL.DISCOUNT, AL.PRICE, AL.NZOK_BASE_PRICE,
                 AL.NZOK_DISCOUNT, AL.NZOK_PRICE, AL.IS_DRUG,
                 AAL.QUANTITY1, AAL.PERCENT_DISCOUNT1, AAL.REBATE_DISCOUNT1,
                 AAL.QUANTITY2, AAL.PERCENT_DISCOUNT2, AAL.REBATE_DISCOUNT2,
                 AAL.QUANTITY3, AAL.PERCENT_DISCOUNT3, AAL.REBATE_DISCOUNT3,
                 AAL.QUANTITY4, AAL.PERCENT_DISCOUNT4, AAL.REBATE_DISCOUNT4,
                 AAL.NZOK_QUANTITY1, AAL.NZOK_PERCENT_DISCOUNT1, AAL.NZOK_REBATE_DISCOUNT1,
                 AAL.NZOK_QUANTITY2, AAL.NZOK_PERCENT_DISCOUNT2, AAL.NZOK_REBATE_DISCOUNT2,
                 AAL.NZOK_QUANTITY3, AAL.NZOK_PERCENT_DISCOUNT3, AAL.NZOK_REBATE_DISCOUNT3,
                 AAL.NZOK_QUANTITY4, AAL.NZOK_PERCENT_DISCOUNT4, AAL.NZOK_REBATE_DISCOUNT4
          FROM ARTICLE_ORVEL AL
          LEFT JOIN ACTION_ARTICLE_ORVEL AAL ON AAL.ID = AL.ID
          ORDER BY AL.NAME)"))
{
    FArticles->KeyFields = "ID";
    dgrArticleOrvel->SetDataSet(FArticles.get());
    EnableWhen({acDelete}, [this] { return !FArticles->IsEmpty(); });
    EnableWhen({acActualizationFromInternet},
               [] { return !DistributorChannelBusy && DownloadDistributorCatalogue; });
    ShowLastUpdate();
    acFixBasePrices->setVisible(UseMinistryPricing());
    dgrArticleOrvel->setContextMenuPolicy(Qt::ActionsContextMenu);
    auto* Actualization = new QMenu(acActualization->text(), this);
    Actualization->addActions({acActualizationFromFile, acActualizationFromInternet});
    dgrArticleOrvel->addActions({acDelete, Actualization->menuAction()});
    ServeGrid(dgrArticleOrvel);
    Lay({{Toolbar({acDelete, acActualization, acFixBasePrices, nullptr, acFilter, acColumns, nullptr,
                   acExport, acPrint})},
         {dgrArticleOrvel},
         {acClose}});
    FitToColumns();
    FormStore.RestorePlacement();
    dgrArticleOrvel->setFocus();
    dgrArticleOrvel->SetCurrentField("NAME");
    FArticles->Open();
}

void TArticleOrvelNomForm::ShowLastUpdate()
{
    const QDate Last = DistributorCatalogueDate();
    acActualization->setToolTip(Last.isValid()
                                    ? "Дата на последна актуализация: " + Last.toString("dd.MM.yyyy")
                                    : "Няма информация за актуализация на стоки КВАРНЕЛ Фарма!\n"
                                      "Препоръчително е да се обнови номенклатурата!");
}

void TArticleOrvelNomForm::Renew(const std::function<void()>& Work)
{
    Work();
    FArticles->Refresh();
    ShowLastUpdate();
}

void TArticleOrvelNomForm::acDeleteExecute()
{
    if (ConfirmWithCare("Сигурни ли сте, че желаете да изтриете тази стока?"))
        Renew([this] {
            ChangeDatabase({}, [this] {
                ExecSQL("DELETE FROM ARTICLE_ORVEL WHERE ID = :ID", {{"ID", FArticles->Field("ID").Value()}});
            });
        });
}

void TArticleOrvelNomForm::acActualizationExecute()
{
    OfferAtButton(*acActualization, {acActualizationFromFile, acActualizationFromInternet});
}

void TArticleOrvelNomForm::acActualizationFromFileExecute()
{
    const QString File = AskOpenFile("Файл с актуализация", TAppOptions::ProgramFolder(),
                                     {"Файл с актуализация (VERMAKCust.XML)"});
    if (!File.isEmpty())
        Renew([&] { RefreshDistributorCatalogue(File); });
}

void TArticleOrvelNomForm::acActualizationFromInternetExecute()
{
    if (AppMessageDlg("Моля свържете се с Интернет и натиснете бутона ОК.", mtInformation, mbOK | mbCancel) ==
        mrOk)
        Renew([] { RefreshDistributorCatalogue(); });
}

void TArticleOrvelNomForm::acFixBasePricesExecute()
{
    const TProgressMessage Progress("Актуализиране на базовите цени...");
    try {
        ChangeDatabase({lkArticles}, [] { ExecStoredProc("SP_FIX_BASE_PRICE"); });
    } catch (const EError& Error) {
        throw EError("Грешка при актуализирането на базовите цени!\r\n" + Error.Message());
    }
}

void TArticleOrvelNomForm::PrintRows()
{
    PreviewList("Номенклатура на стоките на КВАРНЕЛ Фарма", TNomenclatureReportContext::ArticlesOrvel,
                ServedGrid());
}
