#include "Src/deliveries/central-data/ImportCentralDataForm.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/files/ExcelExport.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Rights.h"
#include "Src/deliveries/central-data/CentralDataImporter.h"
#include "Src/deliveries/central-data/CentralFile.h"
#include "Src/deliveries/central-data/MasterData.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/ActionStates.h"

#include <QFile>

TImportCentralDataForm::TImportCentralDataForm(QWidget* Owner)
    : TTVNForm("Импортиране на данни", Owner),
      FImports(CreateQuery("SELECT ID, FILE_NAME, IMPORT_DATE FROM IMPORT_DATA ORDER BY IMPORT_DATE DESC")),
      FFiles({{"ID", TFieldType::Integer},
              {"FILE_NAME", TFieldType::String, 255},
              {"DEL_TYPE", TFieldType::String},
              {"IS_IMPORTED", TFieldType::String, 1},
              {"DOCUMENT_NO", TFieldType::Integer},
              {"DELIVERY_ID", TFieldType::Integer},
              {"DEL_TYPE_ID", TFieldType::Integer},
              {"QUANTITY_COR_COUNT", TFieldType::Integer}})
{
    Pages->addWidget(Panel({{Toolbar({acImportFile, acViewImportData, acDeleteImportData})}, {dgrImports}}));
    Pages->addWidget(Panel({{Toolbar({acBackToImport, nullptr, acProcessFileData, acGetQuantityCor, nullptr,
                                      acImportArticleGroups, acImportProducers})},
                            {dgrFiles}}));
    Lay({{panNav}, {Pages}, {acNavBackOrClose}});
    acDeleteDeliveryData->Right = raEditDeliveries;
    FImports->KeyFields = "ID";
    FImports->Open();
    FFiles.Open();
    dgrImports->SetDataSet(FImports.get());
    dgrFiles->SetDataSet(&FFiles);
    dgrFiles->SortBy("FILE_NAME");
    connect(dgrImports, &TGrid::DoubleClicked, this, [this] { acViewImportData->Execute(); });
    connect(dgrFiles, &TGrid::DoubleClicked, this, [this] { acProcessFileData->Execute(); });
    FormStore.Keep({dgrImports, dgrFiles});
    FormStore.DefaultWidth = 700;
    FormStore.DefaultHeight = 460;
    panNav->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Maximum);

    EnableWhen({acImportFile}, [this] { return !ShowsFiles(); });
    EnableWhen({acViewImportData, acDeleteImportData},
               [this] { return !ShowsFiles() && !FImports->IsEmpty(); });
    EnableWhen({acBackToImport, acImportArticleGroups, acImportProducers}, [this] { return ShowsFiles(); });
    EnableWhen({acProcessFileData}, [this] { return ShowsFiles() && !FFiles.IsEmpty(); });
    EnableWhen({acDeleteDeliveryData},
               [this] { return ShowsFiles() && !FFiles.IsEmpty() && !FFiles["DELIVERY_ID"].IsNull(); });
    acGetQuantityCor->setToolTip("С Ctrl - от всички файлове");
    EnableWithKeyWhen(IsCtrlHeld, {acGetQuantityCor}, [this] { return ShowsFiles() && !FFiles.IsEmpty(); });
    ShowPage(-1);
}

bool TImportCentralDataForm::KeyPreview(QKeyEvent& Key)
{
    if (!IsPlainEnter(Key) || !(dgrImports->hasFocus() || dgrFiles->hasFocus()))
        return false;
    (ShowsFiles() ? acProcessFileData : acViewImportData)->Execute();
    return true;
}

void TImportCentralDataForm::ShowPage(int ImportID)
{
    FImportID = ImportID;
    Pages->setCurrentIndex(ShowsFiles());
    panNav->setText(ShowsFiles() ? "Данни за импорт" : "Импортиране на данни");
    if (!ShowsFiles()) {
        FImports->Refresh();
        return dgrImports->setFocus();
    }
    LoadFiles();
    FFiles.First();
    dgrFiles->setFocus();
}

void TImportCentralDataForm::LoadFiles()
{
    const QVariant Current = FFiles.IsEmpty() ? QVariant() : FFiles["ID"].Value();
    FFiles.Clear();
    const auto Rows = OpenQuery(R"(SELECT I.ID, I.FILE_NAME, COALESCE(I.IS_IMPORTED, 'F') IS_IMPORTED,
                                          D.DOCUMENT_NO, D.ID DELIVERY_ID, D.DEL_TYPE_ID,
                                          (SELECT COUNT(*) FROM IMPORT_QUANTITY_COR
                                           WHERE IMPORT_DATA_ITEM_ID = I.ID) QUANTITY_COR_COUNT
                                   FROM IMPORT_DATA_ITEM I
                                   LEFT JOIN DELIVERY D ON D.ID = I.DELIVERY_ID
                                   WHERE I.IMPORT_DATA_ID = :ID)",
                                {{"ID", FImportID}});
    for (; !Rows->IsEof(); Rows->Next()) {
        const auto Value = [&](const char* Field) { return (*Rows)[Field].Value(); };
        const TCentralFile File = DescribeCentralFile(Value("FILE_NAME").toString());
        FFiles.AppendRow({Value("ID"), File.InvoiceNo.isEmpty() ? File.Name : File.InvoiceNo, File.KindName,
                          Value("IS_IMPORTED"), Value("DOCUMENT_NO"), Value("DELIVERY_ID"),
                          Value("DEL_TYPE_ID"), Value("QUANTITY_COR_COUNT")});
    }
    FFiles.Locate("ID", Current);
}

void TImportCentralDataForm::acImportFileExecute()
{
    const QString Path = AskOpenFile("Изберете файл с данни за импортиране", {}, {"*.eqf (*.eqf)"});
    if (Path.isEmpty())
        return;
    if (!QFile::exists(Path))
        throw EError(Format("Файлът %s не е намерен!", {Path}));
    const int ImportID = ImportPackage(Path);
    FImports->Refresh();
    FImports->Locate("ID", ImportID);
    ShowPage(ImportID);
}

void TImportCentralDataForm::acViewImportDataExecute()
{
    ShowPage((*FImports)["ID"].AsInteger());
}

void TImportCentralDataForm::acDeleteImportDataExecute()
{
    if (!ConfirmWithCare("Сигурни ли сте, че желаете да изтриете данните за импорта?"))
        return;
    DeleteImportData((*FImports)["ID"].AsInteger());
    FImports->Refresh();
}

void TImportCentralDataForm::acProcessFileDataExecute()
{
    if (ImportDeliveryItem(FFiles["ID"].AsInteger()))
        LoadFiles();
}

void TImportCentralDataForm::acGetQuantityCorExecute()
{
    const bool OfAllFiles = IsCtrlHeld();
    if (!OfAllFiles && FFiles["QUANTITY_COR_COUNT"].AsInteger() == 0) {
        ShowInfo("Няма данни за извършени автоматични корекции при импортиране на данните от избрания файл!");
        return;
    }
    if (const QString Path = AskSaveFile("Корекции", {}, {"*.xls (*.xls)"}); !Path.isEmpty())
        ExportCorrections(Path, OfAllFiles);
}

void TImportCentralDataForm::ExportCorrections(const QString& FileName, bool OfAllFiles)
{
    TFieldDefs Titles;
    for (const char* Title :
         {"Код", "НЗОК код", "Наименование (Кир.)", "Наименование (Лат.)", "Кол.(опак.) - файл",
          "Кол.(опак.) - заведено", "Разлика в кол.", "Цена ТЕ без ДДС", "Пок. цена", "Прод. цена",
          "Партида номер", "Ср. годност", "Номер доставка", "Дата на доставка", "Тип"})
        Titles.push_back({Title, TFieldType::String});
    const auto Rows = OpenQuery(QString(R"(
        SELECT A.ID, N.NZOK_CODE, A.CYR_NAME, A.NAME,
               CAST(C.IMP_QUANTITY AS NUMERIC(15,2)) / C.IMP_ATOMIC_FACTOR IN_FILE,
               CAST(C.QUANTITY AS NUMERIC(15,2)) / C.ATOMIC_FACTOR TAKEN,
               CAST(C.QUANTITY AS NUMERIC(15,2)) / C.ATOMIC_FACTOR -
                   CAST(C.IMP_QUANTITY AS NUMERIC(15,2)) / C.IMP_ATOMIC_FACTOR DIFFERENCE,
               L.SUPPLIER_UNIT_PRICE, L.BUY_PRICE, L.SALE_PRICE, P.PARCEL_NO, P.EXPIRY_DATE,
               D.DOCUMENT_NO, D.DEL_DATE, T.NAME KIND
        FROM IMPORT_QUANTITY_COR C
        JOIN IMPORT_DATA_ITEM I ON I.ID = C.IMPORT_DATA_ITEM_ID
        LEFT JOIN DELIVERY_ITEM L ON L.ID = C.DELIVERY_ITEM_ID
        LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
        LEFT JOIN N_DELIVERY_TYPE T ON T.ID = D.DEL_TYPE_ID
        LEFT JOIN PARCEL P ON P.ID = L.PARCEL_ID
        LEFT JOIN ARTICLE A ON A.ID = P.ARTICLE_ID
        LEFT JOIN ARTICLE_NZOK N ON N.ID = A.ID
        WHERE %1 = :ID
        ORDER BY C.ID)")
                                    .arg(OfAllFiles ? "I.IMPORT_DATA_ID" : "I.ID"),
                                {{"ID", OfAllFiles ? FImportID : FFiles["ID"].AsInteger()}});
    TMemTable Sheet(Titles);
    Sheet.Open();
    for (; !Rows->IsEof(); Rows->Next()) {
        QVariantList Values;
        for (const TFieldDef& Field : Rows->FieldDefs())
            Values += (*Rows)[Field.Name].AsString();
        Sheet.AppendRow(Values);
    }
    if (!ExportQueryToExcel(Sheet, "Корекции", FileName))
        throw EError("Грешка при експортиране на данните!");
    ShowInfo("Данните са експортирани успешно!");
}

void TImportCentralDataForm::acImportArticleGroupsExecute()
{
    if (!Confirm("Сигурни ли сте, че желаете да създадете като нови стокови групи в номенклатурата \r\n"
                 "всички, за които не е намерено пълно съответствие по име в списъка за импорт?"))
        return;
    const int Added = AddMissingMasterData(EMasterData::ArticleGroup, FImportID);
    ShowInfo(Added == 0 ? QString("Няма добавени групи!")
                        : Format("Бяха създадени %d %sгрупи",
                                 {Added, QString(IsVirelanMode() ? "заявки за добавяне на " : "")}));
}

void TImportCentralDataForm::acImportProducersExecute()
{
    if (!Confirm("Сигурни ли сте, че желаете да създадете като нови производители в номенклатурата \r\n"
                 "всички, за които не е намерено пълно съответствие по име в списъка за импорт?"))
        return;
    const int Added = AddMissingMasterData(EMasterData::Producer, FImportID);
    ShowInfo(Added == 0 ? QString("Няма добавени производители!")
                        : Format("Бяха създадени %d %sпроизводители ",
                                 {Added, QString(IsVirelanMode() ? "заявки за добавяне на " : "")}));
}

void TImportCentralDataForm::acDeleteDeliveryDataExecute()
{
    if (!ConfirmWithCare("Сигурни ли сте, че желаете да изтриете данните за доставката?"))
        return;
    ChangeDatabase({lkStock, lkArticles}, [this] {
        TDelivery Delivery(KindOfStore(FFiles["DEL_TYPE_ID"].AsInteger()));
        const QVariant Number = GetQueryValue("SELECT DOCUMENT_NO FROM DELIVERY WHERE ID = :ID",
                                              {{"ID", FFiles["DELIVERY_ID"].Value()}});
        if (Number.isNull()) // the number that is shown may be another delivery's by now
            throw EError("Доставката вече е изтрита.");
        Delivery.LoadByDocumentNo(Number.toInt());
        Delivery.Items.clear();
        Delivery.Save(); // a delivery without lines is deleted; refuses when any of the goods went on
        ExecSQL("DELETE FROM IMPORT_QUANTITY_COR WHERE IMPORT_DATA_ITEM_ID = :ID",
                {{"ID", FFiles["ID"].Value()}});
    });
    LoadFiles();
}

void TImportCentralDataForm::acNavBackOrCloseExecute()
{
    ShowsFiles() ? ShowPage(-1) : CloseWith(mrCancel);
}

void ShowImportCentralDataForm()
{
    TImportCentralDataForm().ShowModal();
}
