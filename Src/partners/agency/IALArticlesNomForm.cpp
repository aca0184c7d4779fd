#include "Src/partners/agency/IALArticlesNomForm.h"

#include "Platform/forms/HeldTimers.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/partners/agency/AgencySettings.h"
#include "Src/partners/agency/ProductList.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/messages/CustomMessages.h"

#include <QGuiApplication>

TIALArticlesNomForm::TIALArticlesNomForm(QWidget* Owner)
    : TGridForm("Стоки ИАЛ", Owner),
      FArticles(CreateQuery(R"(SELECT *
                               FROM SP_SPR_SESPA_PLS
                               WHERE (:LINKED = 0 OR :LINKED = 1 AND LINKS_COUNT > 0 OR :LINKED = 2 AND LINKS_COUNT = 0)
                                 AND (:ACTIVE = 0 OR IS_ACTIVE = IIF(:ACTIVE = 1, 'T', 'F'))
                               ORDER BY BG_DRUG_TRADE_NAME)")),
      FLinks(CreateQuery(R"(SELECT *
                            FROM SP_SPR_SESPA_LINKS_INFO(:SESPA_PLS_DRUG_ID)
                            ORDER BY ARTICLE_CYR_NAME)"))
{
    FArticles->KeyFields = "ID";
    FLinks->KeyFields = "ARTICLE_ID";
    cbLinkedStatus->addItems({"Всички", "Само свързани", "Само стоки без съответствие"});
    cbIsActive->addItems({"Всички", "Да", "Не"});
    cbIsActive->setCurrentIndex(1);
    for (QComboBox* Filter : {cbLinkedStatus, cbIsActive})
        connect(Filter, &QComboBox::currentIndexChanged, this, [this] { RefreshArticles(); });

    dgrIALArticles->OnCell = [this](TGridCell& Cell) { Paint(Cell); };
    dgrIALArticles->SetDataSet(FArticles.get());
    dgrArticleLinks->SetDataSet(FLinks.get());
    ServeGrid(dgrIALArticles);
    FormStore.Keep({dgrArticleLinks});
    for (const auto Moved : {&TDataSet::Scrolled, &TDataSet::Opened, &TDataSet::Rearranged})
        connect(FArticles.get(), Moved, this, &TIALArticlesNomForm::RefreshLinks);

    EnableWhen({acQuickLink}, [this] { return FArticles->IsOpen() && !FArticles->IsEmpty(); });
    EnableWhen({acDeleteLink}, [this] { return FLinks->IsOpen() && !FLinks->IsEmpty(); });
    acLink->OnUpdate = [this] {
        QFont Font = acLink->font();
        Font.setBold(QGuiApplication::keyboardModifiers() == Qt::ControlModifier);
        acLink->setFont(Font);
        acLink->setEnabled(FArticles->IsOpen() && !FArticles->IsEmpty());
    };
    acLink->setToolTip(
        "Указване на стока от номенклатурата на аптеката (F6); с Ctrl се търси по наименованието");
    acAutoLinks->setToolTip("Автоматично указване на връзки за стоки от номенклатурата на аптеката");

    Lay({{Toolbar({acUpdate, acLink, acAutoLinks, nullptr, acFilter, acColumns, nullptr, acExport, acPrint})},
         {"Състояние :", cbLinkedStatus, "Активни :", cbIsActive},
         {dgrIALArticles},
         {lblLinksStatusInfo},
         {dgrArticleLinks},
         {acDeleteLink, acClose}});
    dgrArticleLinks->setMaximumHeight(fontMetrics().lineSpacing() * 12);
    setWindowState(Qt::WindowMaximized);
    RefreshArticles();
    dgrIALArticles->setFocus();
}

TIALArticlesNomForm::~TIALArticlesNomForm()
{
    PLSUpdateRequested = false;
}

void TIALArticlesNomForm::DoAfterShow()
{
    TGridForm::DoAfterShow();
    if (PLSUpdateRequested)
        CallSoon(this, [this] { acUpdate->Execute(); });
}

void TIALArticlesNomForm::RefreshArticles()
{
    const QDateTime Last = GetSespaSettingDate("IALArticlesLastUpdateDate", {});
    setWindowTitle("Стоки ИАЛ" + (Last.isValid() ? Last.toString(" (dd.MM.yyyy HH:mm:ss)") : QString()));
    FArticles->SetParam("LINKED", cbLinkedStatus->currentIndex());
    FArticles->SetParam("ACTIVE", cbIsActive->currentIndex());
    if (FArticles->IsOpen())
        FArticles->Refresh();
    else
        FArticles->Open();
    const TSespaLinksStatus Status = GetSespaLinksStatus(TSespaProducts(cbIsActive->currentIndex()));
    lblLinksStatusInfo->setText(Format("Брой свързани : %d / Брой без съответствие: %d / Общ брой: %d%s",
                                       {Status.Linked, Status.NotLinked, Status.Total(), Status.Percent()}));
}

void TIALArticlesNomForm::RefreshLinks()
{
    const QVariant DrugID = FArticles->IsEmpty() ? QVariant() : (*FArticles)["DRUG_ID"].Value();
    FLinks->SetParam("SESPA_PLS_DRUG_ID", DrugID);
    if (FLinks->IsOpen())
        FLinks->Refresh();
    else
        FLinks->Open();
}

void TIALArticlesNomForm::Paint(TGridCell& Cell) const
{
    if (Cell["IS_ACTIVE"] != "T") {
        Cell.Background = QColor(255, 0, 0);
        Cell.Colour = Qt::white;
        Cell.Font.setBold(true);
    } else if (Cell["LINKS_COUNT"].toInt() == 0)
        Cell.Background = QColor(255, 170, 170);
}

void TIALArticlesNomForm::TellOfLinks(int Made)
{
    RefreshArticles();
    if (Made == 1)
        ShowInfo("Автоматично е указана 1 връзка към стока от номенклатурата на аптеката.");
    else if (Made > 1)
        ShowInfo(Format("Автоматично са указани %d връзки към стоки от номенклатурата на аптеката.", {Made}));
}

void TIALArticlesNomForm::acUpdateExecute()
{
    const bool IsRequested = std::exchange(PLSUpdateRequested, false);
    if (!SespaCredentialsComplete())
        throw EError("Не са указани настройки за комуникация със СЕСПА (ИАЛ)!");
    if (!IsRequested &&
        !Confirm("Сигурни ли сте, че желаете да актуализирате номенклатурата на стоките на ИАЛ?"))
        return;
    ImportSespaPLS();
    RemoveInactiveSespaLinks();
    TellOfLinks(AutoLinkSespaNZOKArticles(false) + AutoLinkSespaBarcodes());
}

void TIALArticlesNomForm::acAutoLinksExecute()
{
    const bool WithVeterans =
        Confirm("Желаете ли да бъде осъществено автоматично установяване на връзки и за НЗОК-стоки, \r\n"
                "предназначени за ветерани, военноинвалиди и военнопострадали?");
    TellOfLinks(AutoLinkSespaNZOKArticles(WithVeterans) + AutoLinkSespaBarcodes());
}

void TIALArticlesNomForm::acLinkExecute()
{
    LinkArticle(QGuiApplication::keyboardModifiers() == Qt::ControlModifier);
}

// The quick way begins with the articles that are called like the product.
void TIALArticlesNomForm::LinkArticle(bool IsQuick)
{
    const QString DrugID = (*FArticles)["DRUG_ID"].AsString();
    if (DrugID.isEmpty())
        throw EError("Стоката няма код в номенклатурата на ИАЛ. Актуализирайте номенклатурата.");
    const QString Cyrillic = (*FArticles)["BG_DRUG_TRADE_NAME"].AsString();
    int ArticleID = -1;
    if (IsQuick ? SelectArticleExtended(
                      ArticleID, Cyrillic.isEmpty() ? (*FArticles)["DRUG_TRADE_NAME"].AsString() : Cyrillic)
                : SelectArticle(ArticleID)) {
        RegisterSespaArticleLink(ArticleID, DrugID);
        RefreshArticles();
    }
}

void TIALArticlesNomForm::acDeleteLinkExecute()
{
    const auto Text = [this](const char* Field) { return (*FArticles)[Field].AsString(); };
    const QString Product =
        Text("DRUG_TRADE_NAME") + ' ' + Text("ACTIVE_SUBSTANCE_SIGNATURE") + ' ' + Text("FORMA");
    if (!CustomWarningConfirm(
            Format("Сигурни ли сте, че желаете да изтриете връзката между стоките: \r\n\r\n\"%s\"\r\n"
                   "от номенклатурата на ИАЛ и \r\n\r\n\"%s\"\r\nот локалната номенклатура на аптеката?",
                   {Product.trimmed(), (*FLinks)["ARTICLE_CYR_NAME"].AsString()})))
        return;
    DeleteSespaArticleLinks((*FLinks)["ARTICLE_ID"].AsInteger());
    RefreshArticles();
}
