/*
 * Checks which replays ReplayProgression lets a player play, by feeding it a table of battle
 * versions through a faked server.
 */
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
    [InlineData("forgotten", false, true)]
    public void OnlyBattlesOfTheSameRulesCanBePlayed(string? version, bool canBePlayed, bool isOlder)
    {
        // Compared with 1.4.0, 1.10.0 is newer since 10 and 4 are read as numbers, and 1.3.9 is
        // older despite the 999 after its plus sign. No entry and a null list both count as older.
        Dictionary<string, List<string>> versions = new() { ["forgotten"] = null!, ["mine"] = ["1.4.0+120"], ["newer"] = ["1.10.0+3"], ["older"] = ["1.3.9+999"] };
        Fake<IPlayerEventService> server = Fake<IPlayerEventService>.New().On(nameof(IPlayerEventService.GetBattleVersions), arguments =>
        {
            ((EventCallback<GetBattleVersionsResponseDto>)arguments[0]!)(new() { battleVersionToGameVersions = versions }, null);
            return null;
        });
        ReplayProgression replays = new(server.Object, "mine", new NullLogger());
        replays.GetBattleVersions();
        Assert.Equal((canBePlayed, isOlder), (replays.ReplayCanBePlayed(version, out var older), older));
    }
}
