#pragma once

#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/orders/chain/SiteLogins.h"
#include "Src/orders/lines/Wanted.h"

class TOrderWindow;
class TWSOrderSettings;

// Orders in the name of the chain's other sites.

// The site in whose name the order goes to that supplier. The one for which the window orders is offered, or
// taken without a question when IsQuiet. Nothing when the user gave up.
std::optional<TOrderSite> ChooseOrderSite(TOrderWindow& Window, const QString& Supplier, bool IsQuiet);

// The name of the site for which the window orders; empty when none was chosen.
QString OrderSiteOf(const TOrderWindow& Window);
void SetOrderSite(TOrderWindow& Window, const QString& Name);

// Replaces the pharmacy's login by the site's. When the site has none at this supplier, the pharmacy's stays,
// and the user is told.
void LogInAsSite(const TOrderSite& Site, TWSOrderSettings& Settings);

// Orders at the distributor's server by another run of this program, which logs in there as the site. Answers
// the name of the file with the order.
QString StartOrderForSite(const TOrderSite& Site, const std::vector<TWanted>& Wanted, TDeliveryKind Store);

// The arguments of that other run.
QStringList ArgumentsForSite(const TWSOrderChainObjectSettings& Login, const QString& FileName,
                             TDeliveryKind Store);

// Reads an order that a site or another program has written,
// and hands it to a supplier with an ordering service.
void ImportOrderFromXML();
