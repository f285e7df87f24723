/*
 * Checks what SavedDataJson writes and how it lays JSON over a fresh object. Saved and Inner start
 * with values that differ from the defaults of their types, which shows whether a missing value
 * keeps its start.
 */
using KalnCore;

namespace KalnMeta.Tests;

public class SavedDataTests
{
    public class Inner
    {
        public int Count = 2;
        public string? Name;
    }

    public class Saved
    {
        public bool Acknowledged = true;
        public int Amount;
        public DateTime At;
        public DateTime? Until;
        public Level Level;
        public List<string> Unlocks = ["default"];
        public Dictionary<ResourceCategory, int> Amounts = new() { [ResourceCategory.Global] = 1 };
        public Inner Inner = new();
        public ResourceType Type;
    }

    [Fact]
    public void OnlyWhatDiffersFromTheStartIsWritten()
    {
        // Plain values equal to those of a new object are left out; lists, maps and nested objects
        // are written even when unchanged.
        Assert.Equal("""{"Unlocks":["default"],"Amounts":{"Global":1},"Inner":{}}""", SavedDataJson.Serialize(new Saved()));
        // False and 0 differ from the starting true and 2. If they were left out, reading would
        // bring back true and 2.
        Saved saved = new() { Acknowledged = false, Inner = { Count = 0 }, At = new(1970, 1, 1, 0, 0, 5, DateTimeKind.Utc), Type = ResourceType.gold };
        string json = SavedDataJson.Serialize(saved);
        Assert.Equal(
            """{"Acknowledged":false,"At":"\/Date(5000)\/","Unlocks":["default"],"Amounts":{"Global":1},"Inner":{"Count":0},"Type":"gold"}""", json);
        Saved read = SavedDataJson.Deserialize<Saved>(json)!;
        Assert.Equal((false, 0, saved.At, ResourceType.gold), (read.Acknowledged, read.Inner.Count, read.At, read.Type));
    }

    [Fact]
    public void ListsAreReplacedWhileRecordsAndMapsAreFilled()
    {
        // The JSON lacks Global and Count, which must keep their starting values, and "Gone"
        // matches no field and is skipped.
        Saved read = SavedDataJson.Deserialize<Saved>("""{"Unlocks":["a"],"Amounts":{"Shards":3},"Inner":{"Name":"n"},"Until":"2020-01-02T00:00:00Z","Gone":1}""")!;
        Assert.Equal(["a"], read.Unlocks);
        Assert.Equal(new() { [ResourceCategory.Global] = 1, [ResourceCategory.Shards] = 3 }, read.Amounts);
        Assert.Equal((2, "n"), (read.Inner.Count, read.Inner.Name));
        Assert.Equal(new DateTime(2020, 1, 2, 0, 0, 0, DateTimeKind.Utc), read.Until);

        // Whoever edits a state by hand leaves nothing out that everybody has.
        foreach (string none in new[] { "null", "\"\"" })
        {
            // Nothing here may replace the starting object, so Count stays 2 and the map keeps its
            // one entry.
            read = SavedDataJson.Deserialize<Saved>($$"""{"Inner":{{none}},"Amounts":{{none}}}""")!;
            Assert.Equal((2, 1), (read.Inner.Count, read.Amounts.Count));
        }
    }
}
