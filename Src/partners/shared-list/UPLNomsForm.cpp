#include "Src/partners/shared-list/UPLNomsForm.h"

#include "Platform/forms/Guard.h"
#include "Platform/grid/GridCell.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/partners/Partners.h"
#include "Src/partners/shared-list/LocalRecords.h"
#include "Src/partners/shared-list/OwnData.h"
#include "Src/partners/shared-list/SharedLists.h"
#include "Src/partners/shared-list/SharedListService.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/forms/MainMenuMirror.h"


namespace {

struct TView {
    const char* Title;
    const char* Sql;
    TGridColumns Columns;
};

const TView& DescribeView(TUPLNomsForm::EView View)
{
    static const TView Views[] = {
        {"Стоки",
         R"(SELECT P.UPC, P.NAME PRODUCT_NAME, P.BARCODE1, P.BARCODE2, P.NHIF_CODE, M.NAME MANUFACTURER_NAME,
                   P.SHORT_NAME, P.UNIT, P.FORM, P.QUANTITY_IN_PACKAGE, P.IS_COLD_CHAIN, P.IS_ACTIVE
            FROM UPL_PRODUCT P
            LEFT JOIN UPL_MANUFACTURER M ON M.ID = P.MANUFACTURER_ID
            ORDER BY P.UPC)",
         {{"UPC", "UPC", 12},
          {"PRODUCT_NAME", "Наименование", 36, SortedBy("P.NAME")},
          {"BARCODE1", "Баркод1", 14},
          {"BARCODE2", "Баркод2", 14},
          {"NHIF_CODE", "НЗОК код", 8},
          {"MANUFACTURER_NAME", "Производител", 22, SortedBy("M.NAME")},
          {"SHORT_NAME", "Кратко наим.", 16, SortedBy("P.SHORT_NAME")},
          {"UNIT", "Доза", 9},
          {"FORM", "Форма", 11},
          {"QUANTITY_IN_PACKAGE", "Кол. в опак.", 7},
          {"IS_ACTIVE", "Активна", 8, CheckBox(), SortedBy("P.IS_ACTIVE")}}},
        {"Производители",
         "SELECT ID, NAME, SHORT_NAME, IS_ACTIVE FROM UPL_MANUFACTURER ORDER BY ID",
         {{"ID", "Код", 8},
          {"NAME", "Наименование", 40},
          {"SHORT_NAME", "Кратко наим.", 20},
          {"IS_ACTIVE", "Активен", 8, CheckBox()}}},
        {"Доставчици",
         "SELECT ID, NAME, EIK, IS_ACTIVE FROM UPL_SUPPLIER ORDER BY ID",
         {{"ID", "Код", 8},
          {"NAME", "Наименование", 40},
          {"EIK", "ЕИК", 12},
          {"IS_ACTIVE", "Активен", 8, CheckBox()}}},
        {"Връзки - Локални стоки - UPL стоки",
         R"(SELECT A.ID LOCAL_ARTICLE_ID, A.CYR_NAME LOCAL_ARTICLE_NAME, N.NZOK_CODE LOCAL_NZOK_CODE,
                   A.BARCODE1 LOCAL_BARCODE1, A.BARCODE2 LOCAL_BARCODE2, I.UPC,
                   P.NAME UPL_ARTICLE_NAME, P.NHIF_CODE UPL_NZOK_CODE, P.BARCODE1 UPL_BARCODE1, P.BARCODE2 UPL_BARCODE2
            FROM ARTICLE A
            LEFT JOIN ARTICLE_NZOK N ON N.ID = A.ID
            LEFT JOIN ARTICLE_INFO I ON I.ID = A.ID
            LEFT JOIN UPL_PRODUCT P ON P.UPC = I.UPC
            WHERE A.IS_SALABLE = 'T'
            ORDER BY A.CYR_NAME)",
         {{"LOCAL_ARTICLE_ID", "Стока - Аптека|Код", 7, SortedBy("A.ID")},
          {"LOCAL_ARTICLE_NAME", "Стока - Аптека|Наименование", 30, SortedBy("A.CYR_NAME")},
          {"LOCAL_NZOK_CODE", "Стока - Аптека|НЗОК код", 8, SortedBy("N.NZOK_CODE")},
          {"LOCAL_BARCODE1", "Стока - Аптека|Баркод1", 14, SortedBy("A.BARCODE1")},
          {"LOCAL_BARCODE2", "Стока - Аптека|Баркод2", 14, SortedBy("A.BARCODE2")},
          {"UPC", "UPC", 12, SortedBy("I.UPC")},
          {"UPL_ARTICLE_NAME", "Стока - UPL|Наименование", 30, SortedBy("P.NAME")},
          {"UPL_NZOK_CODE", "Стока - UPL|НЗОК код", 8, SortedBy("P.NHIF_CODE")},
          {"UPL_BARCODE1", "Стока - UPL|Баркод1", 14, SortedBy("P.BARCODE1")},
          {"UPL_BARCODE2", "Стока - UPL|Баркод2", 14, SortedBy("P.BARCODE2")}}},
    };
    return Views[int(View)];
}

// "Създадени са 3 заявки за нови стоки!"
void TellCreated(int Count, const QString& What)
{
    ShowInfo(Format("Създадени са %d %s%s!", {Count, QString(IsVirelanMode() ? "заявки за " : ""), What}));
}

} // namespace

TUPLNomsForm::TUPLNomsForm(EView View, QWidget* Owner)
    : TGridForm(QString("Единна номенклатура - ") + DescribeView(View).Title, Owner),
      FView(View),
      FRows(CreateQuery(DescribeView(View).Sql))
{
    const bool IsOfLinks = View == EView::LocalMappings;
    FRows->KeyFields = View == EView::Products ? "UPC" : IsOfLinks ? "LOCAL_ARTICLE_ID" : "ID";
    for (const TGridColumn& Column : DescribeView(View).Columns)
        dgrUPLNom->AddColumn(Column);
    dgrUPLNom->SetDataSet(FRows.get());
    dgrUPLNom->SetSelect(TGrid::ESelect::Rows);
    ServeGrid(dgrUPLNom);
    std::vector<TAction*> Tools{acUpdate};
    if (IsOfLinks)
        Tools.insert(Tools.end(), {acMapping, acDeleteMapping, acAutoMatching, acNewArticleRequest,
                                   acAutoCreateLocal, acSendInformation});
    Tools.insert(Tools.end(), {nullptr, acFilter, acColumns, nullptr, acExport, acPrint});
    Lay({{Toolbar(Tools)}, {dgrUPLNom}, {acClose}});
    SetUpLinks();
    FitToColumns();
    FormStore.RestorePlacement();
    dgrUPLNom->setFocus();
    FRows->Open();
}

void TUPLNomsForm::SetUpLinks()
{
    const auto ShowsLinks = [this] { return FView == EView::LocalMappings; };
    const auto HasArticle = [=, this] { return ShowsLinks() && !FRows->IsEmpty(); };
    EnableWhen({acMappingSimilarName, acAutoMatching}, HasArticle);
    EnableWithKeyWhen(IsShiftHeld, {acMapping}, HasArticle);
    EnableWhen({acDeleteMapping}, [=, this] { return HasArticle() && IsLinked(); });
    EnableWhen({acNewArticleRequest}, [=, this] { return HasArticle() && !IsLinked(); });
    EnableWhen({acAutoCreateLocal, acLocalProducersFromUML, acLocalArticlesFromUPL, acLocalMappings,
                acSendInformation, acRegisterPartnerProducts, acRegisterPartnerMappings},
               ShowsLinks);
    acMapping->setToolTip("С Shift - избор само от стоките с подобно име");
    if (ShowsLinks())
        dgrUPLNom->OnCell = [](TGridCell& Cell) {
            if (Cell["UPC"].toString().isEmpty())
                Cell.Background = QColor(255, 170, 170);
        };
}

bool TUPLNomsForm::IsLinked() const
{
    return !(*FRows)["UPC"].AsString().isEmpty();
}

int TUPLNomsForm::ArticleID() const
{
    return (*FRows)["LOCAL_ARTICLE_ID"].AsInteger();
}

void TUPLNomsForm::acUpdateExecute()
{
    constexpr ESharedList Lists[] = {ESharedList::Products, ESharedList::Manufacturers,
                                     ESharedList::Suppliers, ESharedList::Mappings};
    Guarded([&] {
        if (FView == EView::Products)
            UpdateSharedList(ESharedList::CodeChanges); // first, or the new links would lead to old codes
        UpdateSharedList(Lists[int(FView)]);
    });
    FRows->Refresh();
}

void TUPLNomsForm::Link(const QString& UPC)
{
    if (UPC.isEmpty())
        return;
    LinkSharedProduct(ArticleID(), UPC);
    FRows->Refresh();
}

void TUPLNomsForm::acMappingExecute()
{
    if (IsShiftHeld())
        return acMappingSimilarNameExecute();
    Link(SelectUPLProduct());
}

void TUPLNomsForm::acMappingSimilarNameExecute()
{
    const QVariantList Names =
        GetQueryValue("SELECT NAME, CYR_NAME FROM ARTICLE WHERE ID = :ID", {{"ID", ArticleID()}}).toList();
    Link(SelectUPLProductBySimilarName(Names.value(0).toString(), Names.value(1).toString()));
}

void TUPLNomsForm::acDeleteMappingExecute()
{
    if (!ConfirmWithCare("Сигурни ли сте, че желаете да изтриете връзката?"))
        return;
    LinkSharedProduct(ArticleID(), {});
    FRows->Refresh();
}

void TUPLNomsForm::acAutoMatchingExecute()
{
    const int Count = MatchSharedProducts();
    FRows->Refresh();
    ShowInfo(Format("Брой актуализирани позиции: %d", {Count}));
}

void TUPLNomsForm::acNewArticleRequestExecute()
{
    QString Remark;
    if (!InputQueryDlg("Заявка за нова стока в единната номенклатура", "Забележка", Remark))
        return;
    const QVariant Producer =
        GetQueryValue("SELECT PRODUCER_ID FROM ARTICLE WHERE ID = :ID", {{"ID", ArticleID()}});
    const int RequestID = RequestSharedProduct({.ArticleID = ArticleID(),
                                                .Name = (*FRows)["LOCAL_ARTICLE_NAME"].AsString(),
                                                .ProducerID = Producer.isNull() ? -1 : Producer.toInt(),
                                                .Remark = Remark});
    ShowInfo(Format(
        "Заявката за създаване на нов продукт в единната номенклатура е приета за обработка.\r\nНомер на заявката: %d",
        {RequestID}));
}

void TUPLNomsForm::acAutoCreateLocalExecute()
{
    OfferAtButton(*acAutoCreateLocal, {acLocalProducersFromUML, acLocalArticlesFromUPL, acLocalMappings});
}

void TUPLNomsForm::acLocalProducersFromUMLExecute()
{
    TellCreated(AddSharedProducers(), "нови производители");
}

void TUPLNomsForm::acLocalArticlesFromUPLExecute()
{
    const int Count = AddSharedArticles();
    FRows->Refresh();
    TellCreated(Count, "нови стоки");
}

void TUPLNomsForm::acLocalMappingsExecute()
{
    ShowInfo(Format("Създадени са %d кода на съответствие!", {AddSharedSupplierCodes()}));
}

void TUPLNomsForm::acSendInformationExecute()
{
    OfferAtButton(*acSendInformation, {acRegisterPartnerProducts, acRegisterPartnerMappings});
}

void TUPLNomsForm::acRegisterPartnerProductsExecute()
{
    SendOwnNomenclature();
    ShowInfo("Данните са изпратени успешно!");
}

void TUPLNomsForm::acRegisterPartnerMappingsExecute()
{
    SendOwnSupplierCodes();
    ShowInfo("Данните са изпратени успешно!");
}

TForm* NewUPLProductsForm()
{
    return new TUPLNomsForm(TUPLNomsForm::EView::Products);
}

TForm* NewUPLManufacturersForm()
{
    return new TUPLNomsForm(TUPLNomsForm::EView::Manufacturers);
}

TForm* NewUPLSuppliersForm()
{
    return new TUPLNomsForm(TUPLNomsForm::EView::Suppliers);
}

TForm* NewUPLLocalMappingsForm()
{
    return new TUPLNomsForm(TUPLNomsForm::EView::LocalMappings);
}
