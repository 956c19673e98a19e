/*
 * Registers `FixedExpression` by name, so that a reader can create it.
 */
#include "attributes/Samples.h"

OXRX_DEFINE_MEMBERS(FixedExpression)

static const OxRxClass* const registered =
    newOxRxClass(u"FixedExpression", u"VyreAttribute::Expr", 0, oxrxCreate<FixedExpression>);
