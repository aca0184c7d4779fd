#pragma once

#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/orders/chain/SiteLogins.h"
#include "Src/orders/lines/Wanted.h"

class TOrderWindow;
class TWSOrderSettings;

// Orders in the name of the chain's other sites.

// In whose name the order goes to that supplier. The site for which the window orders is offered; asked
// quietly, it is taken. Nothing: the user gave up.
std::optional<TOrderSite> ChooseOrderSite(TOrderWindow& Window, const QString& Supplier, bool IsQuiet);

// The site for which the window orders, by its name; empty: none was chosen.
QString OrderSiteOf(const TOrderWindow& Window);
void SetOrderSite(TOrderWindow& Window, const QString& Name);

// Puts the site's login in place of the pharmacy's own. Where it has none there, the pharmacy's stays, and
// the user is told.
void LogInAsSite(const TOrderSite& Site, TWSOrderSettings& Settings);

// Orders at the distributor's server by another run of this program, which logs in there as the site. Answers
// the file with the order.
QString StartOrderForSite(const TOrderSite& Site, const std::vector<TWanted>& Wanted, TDeliveryKind Store);

// What that run is started with.
QStringList ArgumentsForSite(const TWSOrderChainObjectSettings& Login, const QString& FileName,
                             TDeliveryKind Store);

// An order that a site or another program has written, to a supplier with an ordering service.
void ImportOrderFromXML();
