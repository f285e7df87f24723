/*
 * Checks two answers of VisualBattleQuery: the line-up proposed for deployment and the spawn
 * points of the human player. Both tests build the query through Create, which makes a board with
 * a single set of places, and they hand over fakes just for what the asked method needs.
 */
using KalnBattle;
using KalnCore;

namespace KalnClient.Tests;

public class VisualBattleQueryTests
{
    /// <summary>Whoever has too few heroes in his last line-up gets the next ones that he owns, but no machine among them.</summary>
    [Theory]
    [InlineData(4, "a b machine c d e", true, "b c a d"), InlineData(4, "a b machine c d e", false, "b c"), InlineData(6, "a b machine c d e", false, "b a c d e")]
    [InlineData(4, "a b nobody c d", true, "b c a d")]
    public void AProposedLineUpIsFilledUp(int places, string unlocked, bool isFilledUp, string expected)
    {
        string[] all = unlocked.Split(' ');
        // The source remembers "b" for four places, "b c" for two and nothing for other sizes.
        // With four places and filling on, "b c" stays in front and a and d follow in the order
        // owned. The machine is passed over, and so is "nobody", who has no configuration.
        var source = Fake<IGameModeSource>.New().On("get_AmountOfUnlockedUnits", _ => all.Length).On("GetUnlockedUnits", _ => all.ToList()).On("get_FillUpBattleLineUp", _ => isFilledUp)
            .On("get_MinUnitsNeededToStartBattle", _ => 3).On("get_MaxUnitsPossibleToStartBattle", _ => 4)
            .On("GetBattleLineup", arguments => arguments[0] switch { 4 => ["b"], 2 => ["b", "c"], _ => Array.Empty<string>() });
        var query = Fake<IBattleQuery>.New().On("GetUnitConfig", arguments => arguments[0] switch
        {
            "nobody" => null, "machine" => new UnitConfiguration { Traits = [UnitTrait.MachineOfWar] }, _ => new UnitConfiguration(),
        });
        Assert.Equal(expected, string.Join(' ', Create(query.Object, source.Object, places).GetBattleLineupToDeploy()));
    }

    [Theory]
    [InlineData(2, 0, 2, 0), InlineData(2, 1, 0, 0), InlineData(0, 0, 0, 1)]
    public void OnlyASetWithoutPlacesIsAFault(int places, int set, int expected, int faults)
    {
        // The logger is static, so it is taken away again before the assertion, which may throw.
        // Set 1 does not exist on this board and gives no places and no error, while set 0 without
        // groups gives one error.
        var log = Fake<IKalnLogger>.New();
        KalnViewLogger.SetLogger(log.Object);
        var found = Create(null!, null!, places, set).GetSpawnPointCoordinatedForHumanPlayer();
        KalnViewLogger.SetLogger(null);
        Assert.Equal((expected, faults), (found.Count, log.Calls.Count(call => call.Arguments.Contains(LogLevel.Error))));
    }

    private static VisualBattleQuery Create(IBattleQuery query, IGameModeSource source, int places, int set = 0)
    {
        List<SpawnPointGroupConfiguration> groups = places == 0 ? [] : [new() { TeamWithPlayerIndex = TeamWithPlayerIndex.Team1Player1, SpawnPoints = [.. Enumerable.Range(0, places).Select(column => new SpawnPointConfiguration { Column = column })] }];
        BattleConfiguration configuration = new() { Board = new() { SpawnPointSets = [new() { SpawnPointGroups = groups }] }, SpawnPointSetIndex = set };
        return new(query, null!, new(), null!, null!, configuration, source, 10, null!, skipUnitDeployment: false);
    }
}
