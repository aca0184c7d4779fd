#pragma once

#include "Platform/db/Query.h"
#include "Src/shared-ui/lists/GridForm.h"

// One of the four views of the product list that the pharmacy shares with its suppliers. The last one links
// the pharmacy's articles with it, and has tools for that.
class TUPLNomsForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrUPLNom);
    ACTION(acUpdate, "Актуализирай", "F5");
    ACTION(acMapping, "&Връзка", "F6");
    ACTION(acMappingSimilarName, "Връзка по име", "Shift+F6");
    ACTION(acDeleteMapping, "&Изтрий", "F8");
    ACTION(acAutoMatching, "Авт. съотв.", "");
    ACTION(acNewArticleRequest, "Заявка", "");
    ACTION(acAutoCreateLocal, "Създай", "");
    ACTION(acLocalProducersFromUML, "Локални производители", "");
    ACTION(acLocalArticlesFromUPL, "Локални стоки", "");
    ACTION(acLocalMappings, "Локални кодове на съответствие", "");
    ACTION(acSendInformation, "Изпрати", "");
    ACTION(acRegisterPartnerProducts, "Номенклатура стоки на аптеката", "");
    ACTION(acRegisterPartnerMappings, "Кодове на съотв. на аптеката", "");
    ACTION(acClose, "&Затвори", "Esc");

public:
    enum class EView { Products, Manufacturers, Suppliers, LocalMappings };
    explicit TUPLNomsForm(EView View, QWidget* Owner = nullptr);

protected:
    void OpenRow() override { acMapping->Execute(); }
    void DatabaseChanged() override { FRows->Refresh(); }

private:
    void SetUpLinks();
    bool IsLinked() const;
    int ArticleID() const;
    void Link(const QString& UPC);
    void acUpdateExecute();
    void acMappingExecute();
    void acMappingSimilarNameExecute();
    void acDeleteMappingExecute();
    void acAutoMatchingExecute();
    void acNewArticleRequestExecute();
    void acAutoCreateLocalExecute();
    void acLocalProducersFromUMLExecute();
    void acLocalArticlesFromUPLExecute();
    void acLocalMappingsExecute();
    void acSendInformationExecute();
    void acRegisterPartnerProductsExecute();
    void acRegisterPartnerMappingsExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    const EView FView;
    std::unique_ptr<TQuery> FRows;
};
