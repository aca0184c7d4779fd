#pragma once

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Src/nomenclatures/lookups/StrayScans.h"
#include "Src/orders/lines/Catalogue.h"
#include "Src/orders/lines/Wanted.h"
#include "Src/orders/window/OrderAddOn.h"
#include "Src/orders/window/OrderColours.h"
#include "Src/shared-ui/lists/GridForm.h"
#include "Src/shared-ui/messages/PopupMessage.h"

class QBoxLayout;

// What happens to an article that is in the order already.
enum class ERepeated {
    Ask,    // or answer as the user has settled
    Refuse, // and tell
    Add,    // the quantities, and tell
    Stored, // answer as the user has settled, and tell
    Clear,  // goes with all the others, once the new lines are read
};

// The base of all windows in which an order comes about: its lines, and whatever is done with them that
// doesn't ask who gets the order.
class TOrderWindow : public TGridForm {
    Q_OBJECT

public:
    CONTROL(TGrid, dgrOrder);
    ACTION(acAdd, "&Добави", "F5");
    ACTION(acDelete, "&Изтрий", "F8");
    ACTION(acDrugReference, "&Лек. справочник", "F7");
    ACTION(acArticleHistoryReport, "Картон стока", "F2");
    ACTION(acArticleHistoryReportSimple, "Картон на стока - опростен", "");
    ACTION(acTransferToOrder, "Към списък за &заявка", "Insert");
    ACTION(acLoadFromTransferOrderArticlesList, "Зар&еди списък", "");
    ACTION(acAddPeriodInfoColumn, "Пе&риод", "");
    ACTION(acRemovePeriodInfoColumn, "Махни период", "");

    // Reads all, tests all, and only then shows them. Answers what was refused or is worth telling, a
    // sentence each. Who hands his lines over asks for those that weren't taken. The others are kept before
    // this returns, and he may forget them; when that fails, none is taken.
    QStringList Add(const std::vector<TWanted>& Wanted, ERepeated Repeated,
                    std::vector<TWanted>* NotTaken = nullptr);

    TOrderLines& Lines() const { return *FLines; }
    const TOrderParams& Params() const { return FParams; }
    void TellRefused(const QString& Caption, const QStringList& Refused);
    TOrderLine* CurrentLine() const;
    TOrderLine* LineAt(int Row) const; // of the grid
    void GoTo(const TOrderLine& Line); // with the focus on its quantity
    void LinesChanged();               // by somebody else than the user: shows them, and stays where he is
    // Their goods have gone elsewhere; of the stored lines in Reduced only a part has.
    void RemoveLines(const std::function<bool(const TOrderLine& Line)>& If, QList<int> Reduced = {});
    void AddColour(const TOrderColour& Colour) { FColours.push_back(Colour); }

    const std::vector<std::unique_ptr<TOrderAddOn>>& AddOns() const { return FAddOns; }

    // For add-ons: actions, columns over what they keep of the lines, and tools under those of the window.
    using TGridForm::MakeAction;
    struct TAddedColumn {
        std::optional<TObjectColumn<TOrderLine>> Field; // nothing: the lines have it already
        TGridColumn Column;
    };
    void AddColumns(const std::vector<TAddedColumn>& Columns,
                    const QString& Behind = {});                     // or as the last ones
    void AddTools(QWidget* Tools, const QList<QWidget*>& Kept = {}); // with what the user has set in these

protected:
    TOrderWindow(const QString& Caption, const TGridColumns& Columns, QWidget* Owner);

    std::vector<TOrderLine> Read(const std::vector<TWanted>& Wanted) const; // a line each, untested
    void Show(TOrderLines& Lines); // once they are there, and whenever another order is shown

    virtual std::vector<TWanted> Choose() = 0;             // what the user wants to add
    virtual QString Refusal(const TOrderLine& Line) const; // why it can't be ordered; empty: it can
    virtual void OpenCell(const QString& Field) {} // Enter or a double click elsewhere than on the quantity
    virtual QString InfoOf(const QString& Field, const TOrderLine& Line) const; // shown after a click there
    virtual void LineDeleted() {}
    virtual void ArticleEdited(TOrderLine& Line) {} // in its card
    virtual void LinesGone(const QList<int>& StoredIDs) { Keep(); } // they must not come back from a file
    virtual void Keep() {}                          // the lines outlive a crash from here on; raises
    virtual void TakeBack(const std::vector<TOrderLine*>& Added);

    bool MaySave();                       // the add-ons agree
    bool OfferCell(const QString& Field); // to the add-ons; true when one has opened it
    void PrintRows() override;
    bool OpenScanned(const QString& Code) override; // adds the article, or goes to it
    bool KeyPreview(QKeyEvent& Key) override;
    bool ClosePopup(); // false when none was open

    TOrderParams FParams;
    std::unique_ptr<TCatalogue> FCatalogue; // of the supplier, where there is just one
    std::vector<TOrderColour> FColours;
    std::vector<std::unique_ptr<TOrderAddOn>> FAddOns;

private:
    struct TPeriodColumn {
        int Place; // in TOrderLine::PeriodSold
        TOrderPeriod Period;
        QHash<int, double> Units = {}; // that were sold of the articles asked for so far
    };

    int AskAboutRepeated(const TOrderLine& Line) const; // mrYes adds, mrNo replaces, else nothing changes
    void CheckQuantity();
    void FillPeriods();
    void ShowAdditionalInfo(const QString& Field);
    void acAddExecute();
    void acDeleteExecute();
    void acDrugReferenceExecute();
    void acArticleHistoryReportExecute() { PrintCard("Картон на стока - пълен"); }
    void acArticleHistoryReportSimpleExecute() { PrintCard("Картон на стока - опростен"); }
    void PrintCard(const QString& Report);
    void acTransferToOrderExecute();
    void acLoadFromTransferOrderArticlesListExecute();
    void acAddPeriodInfoColumnExecute();
    void acRemovePeriodInfoColumnExecute();

    TOrderLines* FLines = nullptr;
    TObjectView FView;
    TStrayScans FStray;
    std::vector<TPeriodColumn> FPeriods;
    QPointer<TPopupFrm> FPopup;
    QBoxLayout* FTools = nullptr;
};
