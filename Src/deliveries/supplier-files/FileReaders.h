#pragma once

class TADelivery;

// Give the delivery the header and the lines of its file, not yet matched with articles. A bad line becomes a
// remark, and is taken where only values are wrong in it. A file that can't be read at all raises.
void ReadTextFile(TADelivery& Delivery);
void ReadXmlFile(TADelivery& Delivery);
