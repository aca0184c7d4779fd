#include "Src/stock/transfers/ArticlePairsForm.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/forms/Guard.h"
#include "Src/core/codes/CodeChecks.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/nomenclatures/lookups/ArticleConditions.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/stock/Stock.h"
#include "Src/stock/transfers/LinkedLots.h"

TArticlePairsForm::TArticlePairsForm(const QString& Caption, QWidget* Owner)
    : TLotTransferForm(Caption, "Сигурни ли сте, че желаете да изтриете връзката?",
                       {{"SRC_ARTICLE_ID", "Стока - Източник|Код", 7},
                        {"SRC_ART_NAME", "Стока - Източник|Наименование", 32},
                        {"SRC_ART_NZOK_CODE", "Стока - Източник|НЗОК код", 9},
                        {"QUANTITY_LEFT", "Количество|Нал.", 7},
                        {"GIVEN_QUANTITY", "Количество|Изп.", 7, Editable()},
                        {"DEST_ARTICLE_ID", "Стока - Получател|Код", 7},
                        {"DEST_ART_NAME", "Стока - Получател|Наименование", 32},
                        {"DEST_ART_NZOK_CODE", "Стока - Получател|НЗОК код", 9}},
                       Owner),
      FArticles(CreateQuery({}))
{
    cbUseNameFilter->setChecked(true);
    dgrDestArticle->SetDataSet(FArticles.get());
    connect(dgrDestArticle, &TGrid::DoubleClicked, acRegister, &TAction::Execute);
    for (const auto Moved : {&TDataSet::Scrolled, &TDataSet::Closed})
        connect(&Lots(), Moved, FArticles.get(), &TDataSet::Close);
    acFindLink->OnUpdate = [this] { acFindLink->setEnabled(Lots().IsOpen() && !Lots().IsEmpty()); };
    acRegister->OnUpdate = [this] { acRegister->setEnabled(FArticles->IsOpen() && !FArticles->IsEmpty()); };
    FormStore.Keep({dgrDestArticle});
}

void TArticlePairsForm::LayPairs(const TLayoutRow& LotFilters, TLayoutRow ArticleFilters)
{
    ArticleFilters.push_back(cbUseNameFilter);
    for (const TLayoutCell& Cell : ArticleFilters)
        if (auto* Box = qobject_cast<QCheckBox*>(Cell.Widget())) {
            FormStore.Keep({Box});
            connect(Box, &QCheckBox::clicked, acFindLink, &TAction::Execute);
        }
    Lay({{Toolbar({acFindLink, acRegister, acDelete})},
         {Group("Стока - източник (Enter търси връзка)", {LotFilters, {dgrSrcArticle}})},
         {Group("Стока - получател (Enter регистрира)", {ArticleFilters, {dgrDestArticle}})},
         {dgrTransferLinks},
         {acConfirm, acCancel}});
    FormStore.RestorePlacement();
    dgrSrcArticle->SetCurrentField("ARTICLE_CYR_NAME");
    dgrSrcArticle->setFocus();
}

void TArticlePairsForm::OpenLot()
{
    TParams Params{{"NAME", Lots()["ARTICLE_NAME"].Value()}};
    FArticles->Close();
    FArticles->SetSql(
        QString(R"(SELECT A.ID ARTICLE_ID, AN.NZOK_CODE, A.NAME, A.CYR_NAME
                                 FROM ARTICLE A
                                 JOIN ARTICLE_NZOK AN ON AN.ID = A.ID
                                 %1 %2
                                 ORDER BY A.CYR_NAME)")
            .arg(Destinations(Params), cbUseNameFilter->isChecked() ? "AND A.NAME = :NAME" : ""));
    for (const auto& [Name, Value] : Params)
        FArticles->SetParam(Name, Value);
    FArticles->Open();
    if (!FArticles->IsEmpty())
        dgrDestArticle->setFocus();
}

bool TArticlePairsForm::KeyPreview(QKeyEvent& Key)
{
    const QString Code = FDestinationScan.See(Key);
    if (FDestinationScan.IsQuick() && !Code.isEmpty() && FArticles->IsOpen()) {
        GoToScanned(Code, *dgrDestArticle);
        return true;
    }
    if (!IsPlainEnter(Key) || !dgrDestArticle->hasFocus())
        return TLotTransferForm::KeyPreview(Key);
    acRegister->Execute();
    return true;
}

void TArticlePairsForm::acRegisterExecute()
{
    TQuery& Article = *FArticles;
    if (GetAtomicMeasureFactor(Article["ARTICLE_ID"].AsInteger()) != PackOfSource()) {
        ShowError("Атомарните мерките на двете стоки се различават!");
        return dgrSrcArticle->setFocus();
    }
    Choose(
        {Article["ARTICLE_ID"].AsInteger(), Article["CYR_NAME"].AsString(), Article["NZOK_CODE"].AsString()},
        PackOfSource());
}

QString TArticlePairsForm::NotForVeterans(TParams& Params)
{
    Params += {{"VETERAN", GeneralOptions->VetArtsVetIDChar().left(1)},
               {"INVALID", GeneralOptions->VetArtsWarInvChar().left(1)},
               {"SUFFERED", GeneralOptions->VetArtsWarSuffChar().left(1)}};
    return "(AN.NZOK_CODE IS NULL OR SUBSTRING(AN.NZOK_CODE FROM 2 FOR 1) NOT IN (:VETERAN, :INVALID, :SUFFERED))";
}

TArticlesFreeSaleTransferForm::TArticlesFreeSaleTransferForm(const QString& GroupLetter, QWidget* Owner)
    : TArticlePairsForm("Разпределяне на нал. количества по стоки - ветерани", Owner),
      FGroupLetter(GroupLetter.left(1))
{
    setObjectName("ArticlesFreeSaleTransferForm");
    cbUseVeteranGroupFilter->setChecked(true);
    LayPairs({}, {cbUseVeteranGroupFilter});
    TParams Params;
    const QString Ordinary = NotForVeterans(Params);
    ListLots("D.DEL_TYPE_ID IN (1, 3) AND " + Ordinary, Params);
}

QString TArticlesFreeSaleTransferForm::Destinations(TParams& Params) const
{
    Params.append({"LETTER", FGroupLetter});
    Params.append({"TODAY", N18Date()});
    return QString("WHERE AN.PRESCRIPTION_TYPE_ID = 8") +
           (cbUseVeteranGroupFilter->isChecked() ? " AND SUBSTRING(AN.NZOK_CODE FROM 2 FOR 1) = :LETTER"
                                                 : "") +
           " AND FN_IS_LISTED(AN.ID, :TODAY) = 'T'";
}

TArticlesNZOKCodesTransferForm::TArticlesNZOKCodesTransferForm(const QString& MKB, QWidget* Owner)
    : TArticlePairsForm("Прехвърляне на наличности по стоки - НЗОК", Owner)
{
    setObjectName("ArticlesNZOKCodesTransferForm");
    dgrSrcArticle->AddColumn({"BARCODE1", "Баркод 1", 14});
    dgrSrcArticle->AddColumn({"BARCODE2", "Баркод 2", 14});
    dgrSrcArticle->AddColumn({"DELIVERY_TYPE_NAME", "Тип", 14, SortedBy("NDT.NAME")}, 6);
    edMKB->setMaxLength(10);
    edMKB->setText(MKB);
    edMKB->OnValueChanged = [this](const QVariant&, const QVariant&) { acFindLink->Execute(); };
    cbDoNotUseVeteranArticlesForSource->setChecked(true);
    connect(cbDoNotUseVeteranArticlesForSource, &QCheckBox::clicked, this,
            [this] { Guarded([this] { ListFundLots(); }); });
    FormStore.Keep({cbDoNotUseVeteranArticlesForSource});
    LayPairs({cbDoNotUseVeteranArticlesForSource}, {"Само стоки по МКБ :", edMKB, cbReimbursement100Percent});
    ListFundLots();
    setWindowState(Qt::WindowMaximized);
}

void TArticlesNZOKCodesTransferForm::ListFundLots()
{
    TParams Params;
    QString Condition = "AN.NZOK_CODE IS NOT NULL";
    if (!MayUseGeneralStore())
        Condition += " AND D.DEL_TYPE_ID = 2";
    if (cbDoNotUseVeteranArticlesForSource->isChecked())
        Condition += " AND " + NotForVeterans(Params);
    ListLots(Condition, Params);
}

QString TArticlesNZOKCodesTransferForm::Destinations(TParams& Params) const
{
    const QString MKB = ReadTypedCode(edMKB->text().trimmed(), IsKnownMKB);
    Params += {{"SOURCE", SourceArticle().ID}};
    QString Condition = "WHERE A.ID <> :SOURCE";
    if (!MKB.isEmpty()) {
        Params += {{"MKB", MKB}, {"DAY", N18Date()}};
        Condition.prepend(PaidForDisease);
    }
    if (cbReimbursement100Percent->isChecked())
        Condition +=
            " AND COALESCE((SELECT FIRST 1 H.MAX_PRICE - H.REINBURSEMENT FROM NHIF_ART_NZOK_HIST H WHERE " +
            InFundListOf("CURRENT_DATE") + "), AN.MAX_PRICE - AN.REINBURSEMENT) < 0.01";
    return Condition;
}

bool ExecuteArticlesFreeSaleTransfer(int& ArticleID, const QString& VeteranGroupLetter)
{
    return TArticlesFreeSaleTransferForm(VeteranGroupLetter).Execute(ArticleID);
}

bool ExecuteArticlesNZOKCodesTransfer(int& ArticleID, const QString& MKB)
{
    return TArticlesNZOKCodesTransferForm(MKB).Execute(ArticleID);
}
