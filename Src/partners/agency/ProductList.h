#pragma once

#include <QString>

class TXMLNode;

// The drug agency's list of medicines, and which of them our articles are. Only articles that are linked are
// told to the agency.

void ImportSespaPLS(); // from the agency; raises when it comes broken, and the old list stays
void StoreSespaPLS(const TXMLNode& List); // its products, as they came
int RemoveInactiveSespaLinks();

void RegisterSespaArticleLink(int ArticleID, const QString& DrugID); // in place of an earlier one
void DeleteSespaArticleLinks(int ArticleID);

// Each answers how many links it has made.
int AutoLinkSespaNZOKArticles(bool WithVeterans);
int AutoLinkSespaBarcodes();

struct TSespaLinksStatus {
    int Linked = 0, NotLinked = 0;
    int Total() const { return Linked + NotLinked; }
    QString Percent() const; // " ( 75% )"; empty without a list
};
enum TSespaProducts { spAll, spActive, spInactive };
TSespaLinksStatus GetSespaLinksStatus(TSespaProducts Which);

bool SespaPLSUpdateDue();

// The window of the list renews it as soon as it opens, without asking.
inline bool PLSUpdateRequested = false;

// False where the list or the links are missing; then the user may have it fetched.
bool EnsureSespaNomenclature();
