#pragma once

#include <QString>

class TXMLNode;

// The drug agency's list of medicines, and the links that tell which of them our articles are. Only articles
// that are linked are told to the agency.

void ImportSespaPLS();                    // from the agency; a broken list raises, and the old one stays
void StoreSespaPLS(const TXMLNode& List); // as the agency sends it
int RemoveInactiveSespaLinks();

void RegisterSespaArticleLink(int ArticleID, const QString& DrugID); // replaces an earlier link
void DeleteSespaArticleLinks(int ArticleID);

// Each links articles by their codes, and answers how many links it has made.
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

// True lets the window of the list renew it as soon as it opens, without asking.
inline bool PLSUpdateRequested = false;

// False when the list or the links are missing; the user is then offered to fetch them.
bool EnsureSespaNomenclature();
