/*
 * Reads event parameters from XML and checks the text they yield from fixed values, from the event
 * that occurs and from variables the program registers. Values are worked out when they are asked
 * for, so one list can serve changing events and variables.
 */
#include "engine/ui/core/EventArgument.h"

#include "engine/ui/core/RegisteredVar.h"

#include <gtest/gtest.h>
#include <tinyxml.h>

namespace Tavrel
{
namespace
{
EventArgument::List Read(const char* xml)
{
    // The document ends with this call, so the list must not depend on its nodes.
    TiXmlDocument document;
    document.Parse(xml);
    return EventArgument::ReadList(*document.RootElement());
}
}

TEST(EventArgument, TakesValuesFromTheEventAndTheProgram)
{
    int runs = 123;
    const RegisteredVar variable("runs", [&runs] { return RegisteredVar::Value(runs); });
    const EventArgument::List list = Read(
        "<event><param type='Json' key='all'><param type='Basic' key='a' value='1'/>"
        "<param type='EventArg' key='missing' arg='nothing'/></param>"
        "<param type='EventArg' key='price' arg='price'/><param type='RegisteredVar' key='r' value='runs' mod='10'/>"
        "<param type='RegisteredVar' key='r' value='runs'/><param type='Unknown' key='u'/><param key='u'/></event>");
    const EventValues event{{"price", 2.5f}};
    std::string values;
    for (const EventArgument& argument : list)
        values += argument.GetValue(event).CString() + std::string(" ");
    // 123 with mod 10 gives 3. The missing event value is left out of the JSON, and parameters
    // with an unknown type or none add no entry, while the repeated key "r" stays twice.
    EXPECT_EQ(values, "{\"a\":\"1\"} 2.500000 3 123 ");
    runs = -7;
    // The remainder keeps its sign: -7 with mod 10 stays -7.
    EXPECT_EQ(list[2].GetValue(event), "-7");
    EXPECT_FALSE(Read("<event><param type='RegisteredVar' key='r' value='unknown'/></event>")[0].IsComplete());
}

TEST(EventArgument, MergesByKey)
{
    EventArgument::List list = Read("<event><param type='Basic' key='a' value='1'/></event>");
    EventArgument::Merge(list, Read("<event><param type='Basic' key='a' value='2'/>"
                                    "<param type='Basic' key='b' value='3'/></event>"));
    ASSERT_EQ(list.size(), 2u);
    // The new value replaces the old one in its place, and the unknown key goes to the end.
    EXPECT_EQ(list[0].source, "2");
    EXPECT_EQ(list[1].source, "3");
}
}
