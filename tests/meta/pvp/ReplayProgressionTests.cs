using KalnCore;

namespace KalnMeta.Tests;

public class ReplayProgressionTests
{
    [Theory]
    [InlineData("mine", true, false)]
    [InlineData(null, false, true)]
    [InlineData("unknown", false, true)]
    [InlineData("newer", false, false)]
    [InlineData("older", false, true)]
    public void OnlyBattlesOfTheSameRulesCanBePlayed(string? version, bool canBePlayed, bool isOlder)
    {
        ReplayProgression replays = new(Fake<IPlayerEventService>.New().Object, "mine", new NullLogger(), new() { ["mine"] = ["1.4.0+120"], ["newer"] = ["1.10.0+3"], ["older"] = ["1.3.9+999"] });
        Assert.Equal((canBePlayed, isOlder), (replays.ReplayCanBePlayed(version, out var older), older));
    }
}
