#include "Src/stock/transfers/NZOKChangedCodesForm.h"

#include "Library/DVObjectDataSet/CurrentObject.h"
#include "Library/messages/WaitForm.h"
#include "Library/texts/Texts.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/UserRights.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/stock/Stock.h"

namespace {

bool MayMoveStock()
{
    return HasRight(raSettings) && HasRight(raEditArticles) &&
           HasRight(raNomenclatures); // the right that articles need, too
}

} // namespace

TNZOKChangedCodesForm::TNZOKChangedCodesForm(QWidget* Owner)
    : TGridForm("Променени кодове - НЗОК", Owner), FView(ShowObjects(*dgrNZOKChangedCodes, FCodes))
{
    ServeGrid(dgrNZOKChangedCodes);
    cbArticlesWithNonZeroQuantityLeftOnly->setChecked(true);
    cbIncludeDirectSaleQuantities->setEnabled(GeneralOptions->UseGeneralStoreForNZOK());
    dgrNZOKChangedCodes->OnCell = [](TGridCell& Cell) {
        if (Cell["DEST_ARTICLE_ID"].toInt() <= 0 || !Cell["MEASURES_IDENTICAL"].toBool())
            Cell.Background = QColor(255, 170, 170);
    };
    EnableWhen({acLinkArticles, acDelete}, [this] { return !FView.IsEmpty(); }); // a filter may hide all
    EnableWhen({acOk}, [this] { return FCodes.Count() > 0 && MayMoveStock(); });
    Lay({{Toolbar({acGetChangesFromNHIFPeriodHistory, acAdd, acLinkArticles, acDelete, nullptr, acFilter,
                   acColumns, acExport, acPrint})},
         {cbArticlesWithNonZeroQuantityLeftOnly, cbIncludeDirectSaleQuantities},
         {dgrNZOKChangedCodes},
         {acOk, acCancel}});
    FormStore.Keep(
        {cbArticlesWithNonZeroQuantityLeftOnly, cbIncludeDirectSaleQuantities, dgrNZOKChangedCodes});
    FitToColumns();
    dgrNZOKChangedCodes->setFocus();
}

bool TNZOKChangedCodesForm::InAllStores() const
{
    return cbIncludeDirectSaleQuantities->isEnabled() && cbIncludeDirectSaleQuantities->isChecked();
}

TChangedCode& TNZOKChangedCodesForm::Current() const
{
    return *CurrentObject(FCodes, FView);
}

void TNZOKChangedCodesForm::acGetChangesFromNHIFPeriodHistoryExecute()
{
    if (!Confirm("Списъкът с връзки отпаднал <-> нов код при смяна на НЗОК кодове на продукти \r\n"
                 "с актуализация НЗОК се изготвя автоматично на база на текущите данни от приложени \r\n"
                 "актуализации, съхранени в базата данни на Вашата аптечна програма. \r\n"
                 "Сигурни ли сте, че желаете да заредите списъка?"))
        return;
    {
        TDVExecWaitForm Wait("Извличане на данни...");
        Wait.Show();
        FCodes.FindPairs(cbArticlesWithNonZeroQuantityLeftOnly->isChecked(), InAllStores(),
                         [&](int Done, int Total) { Wait.SetProgress(Done, Total); });
    }
    FView.Refresh();
}

void TNZOKChangedCodesForm::acAddExecute()
{
    const TPickedRow Old =
        ExecuteDocumentLookup({.Caption = "Стоки",
                               .Key = "InactiveNZOKArticlesSelect",
                               .Sql = R"(
            SELECT A.ID, A.CYR_NAME AS ARTICLE_NAME, N.NZOK_CODE
            FROM ARTICLE_NZOK N
            INNER JOIN ARTICLE A ON A.ID = N.ID
            WHERE N.IS_ACTIVE = 'F'
              AND (:ANY_STOCK = 'T' OR EXISTS (
                  SELECT 1
                  FROM DELIVERY_ITEM DI
                  INNER JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
                  WHERE DI.ARTICLEID = A.ID AND DI.QUANTITY_LEFT > 0 AND (D.DEL_TYPE_ID = 2 OR :ALL_STORES = 'T')))
            ORDER BY A.ID)",
                               .Params = {{"ANY_STOCK", !cbArticlesWithNonZeroQuantityLeftOnly->isChecked()},
                                          {"ALL_STORES", InAllStores()}},
                               .Columns = {{"ID", "Код", 8, SortedBy("A.ID")},
                                           {"ARTICLE_NAME", "Наименование", 44, SortedBy("A.CYR_NAME")},
                                           {"NZOK_CODE", "НЗОК код", 8, SortedBy("N.NZOK_CODE")}}},
                              this);
    if (!Old)
        return;
    const TChangedCode& Added = FCodes.AddOld(Old["ID"].toInt());
    FView.Refresh();
    FView.Locate("ARTICLE_ID", Added.Old.ID);
}

void TNZOKChangedCodesForm::acLinkArticlesExecute()
{
    int ID = Current().New.ID;
    if (!SelectArticle(ID, {.NZOKOnly = true}))
        return;
    TChangedCodes::Link(Current(), ID);
    RefreshInPlace(FView);
}

// Opens the old or the new article, by the column in which the user stands.
void TNZOKChangedCodesForm::OpenRow()
{
    if (FView.IsEmpty())
        return;
    TChangedCode& Pair = Current();
    const bool IsNew = dgrNZOKChangedCodes->CurrentField().startsWith("DEST_");
    TArticle Article;
    if (!Article.Load(IsNew ? Pair.New.ID : Pair.Old.ID) || !Article.Edit())
        return;
    TChangedCodes::CompareMeasures(Pair);
    RefreshInPlace(FView);
}

void TNZOKChangedCodesForm::acDeleteExecute()
{
    if (!Confirm("Сигурни ли сте, че желаете да изтриете позицията?"))
        return;
    FCodes.Take(FCodes.IndexOf(Current()));
    FView.Refresh();
}

// Names the pairs that a filter hides: they are still in the list, and so in the transfer.
QString TNZOKChangedCodesForm::TellOfHidden()
{
    QStringList Hidden;
    for (const TChangedCode& Pair : FCodes)
        if (FView.Find({FView.FieldIndex("ARTICLE_ID")}, {Pair.Old.ID}, TDataSet::Exact) < 0)
            Hidden += Pair.Old.Name;
    return Hidden.isEmpty() ? QString()
                            : Format("\r\n\r\nСред стоките са и %d, които не се виждат заради филтъра:\r\n",
                                     {Hidden.size()}) +
                                  FirstFew(Hidden).join("\r\n");
}

void TNZOKChangedCodesForm::acOkExecute()
{
    int Missing = 0, Differing = 0;
    for (const TChangedCode& Pair : FCodes)
        if (!Pair.MayMove())
            ++(Pair.New.ID > 0 ? Differing : Missing);
    if (Missing + Differing > 0) {
        QString Question =
            "Съществуват позиции (оцветени в червено), които няма да участват в прехвърлянето \r\n"
            "по следните причини: \r\n";
        if (Missing > 0)
            Question += Format("%d стоки без указана връзка с активен код\r\n", {Missing});
        if (Differing > 0)
            Question +=
                Format("%d стоки с разлика между атомарните мерки (брой в опак. за най-малката мярка)\r\n",
                       {Differing});
        if (!Confirm(Question + "Сигурни ли сте, че желаете прехвърлянето да бъде извършено?"))
            return;
    }
    const QDate ListDay = GeneralOptions->NZOKLastUpdateDrugs().date();
    if (ListDay > N18Date() &&
        !ConfirmWithCare(
            Format("Новите кодове важат от %s. Дотогава прехвърлените лекарства няма да могат да се "
                   "изписват!\r\n\r\nЖелаете ли да ги прехвърлите още сега?",
                   {FormatDateTime("dd.mm.yyyy", ListDay)})))
        return;
    if (!Confirm(
            "ВНИМАНИЕ: Процесът по прехвърляне на наличности от стоки със стари кодове към такива с нови \r\n"
            "се състои в изписване на цялата наличност по старите кодове на протокол и завеждане на \r\n"
            "новите в нова складова разписка със съхранени данни за цени, партиди, срок на годност и т.н. . \r\n"
            "Данните за движението на старите стоки до момента на прехвърлянето се запазват. \r\n"
            "Желаете ли да продължите?" +
                TellOfHidden(),
            mtWarning))
        return;
    {
        TDVExecWaitForm Wait("Прехвърляне на наличности...");
        Wait.Show();
        FCodes.Transfer(InAllStores(), [&](int Done, int Total) { Wait.SetProgress(Done, Total); });
    }
    ShowInfo("Процесът по прехвърляне завърши!");
    CloseWith(mrOk);
}

bool ExecuteNZOKChangedCodes()
{
    return TNZOKChangedCodesForm().ShowModal() == mrOk;
}
