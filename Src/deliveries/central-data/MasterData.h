#pragma once

class TCentralDelivery;

// A package also brings the shelves, groups and producers of the pharmacy that made it. One of ours is the
// same when it has the same name, and a shelf when its description is the same, too.
enum class EMasterData { Shelf, ArticleGroup, Producer };

// Gives the delivery's articles the shelves, groups or producers that they
// have in the other pharmacy. A shelf that is missing here is made, and the
// lots in stock may move to it. Missing groups and producers are left out.
void FixMasterData(EMasterData Which, TCentralDelivery& Delivery, bool MoveStock = false);

// Makes what the package has and the pharmacy lacks, and answers how many. Where the chain's server keeps
// such master data, the server is asked to add them.
int AddMissingMasterData(EMasterData Which, int ImportDataID);
