/*
 * Puts units on chosen tiles of a named board, starts the match and checks from which tile
 * StrikingPlaces lets the first hero strike the first enemy. Read turns the unit texts into ids
 * and tiles; the ids go into the configuration, and the tiles place the units before the runner is
 * built from it.
 */
using KalnBattle;

namespace Kaln.Tests;

public class SafePlacesTests
{
    /// <summary>Of the places for the same strike, the game sends shooters to the one that is farthest from enemies.</summary>
    /// <param name="heroes">Whoever strikes stands first.</param>
    /// <param name="enemies">The target stands first.</param>
    [Theory]
    [InlineData("C1_02", ActiveAbilityType.PlasmaGrenade, "belvoraPellion@6/2 azvarSabelline@0/4 sarmaVessant@1/3 sarmaAlmoric@5/3", "skorrNpc1TutWarrior:6@2/5 skorrC1Reaver:5@4/5", "3/3")]
    [InlineData("C1_07_Desert", ActiveAbilityType.Brem_NormalAttack, "azvarSabelline@0/3 sarmaVessant@2/5 sarmaAlmoric@3/4 skorrWarden@3/2", "vharrNpc4Warrior:8@4/6 vharrNpc4Warrior:8@0/5", "4/3")]
    public void AStrikeIsOfferedFromWhereItIsSafest(string board, ActiveAbilityType ability, string heroes, string enemies, string expected)
    {
        ContentBattleSource source = new();
        var (own, others) = (Read(heroes), Read(enemies));
        // Battles are numbered from 1 among the boards that have spawn points. An unknown board id
        // would give 0, since FindIndex returns -1.
        var number = source.Content.Boards.Where(it => it.SpawnPointSets.Count > 0).ToList().FindIndex(it => it.Id == board) + 1;
        var configuration = source.Create(number, [.. own.Select(it => it.Id)], [.. others.Select(it => it.Id)], PlayerType.Human);
        BattleTouchTests.Place(configuration, [.. own.Select(it => it.At)], [.. others.Select(it => it.At)]);
        KalnRunner runner = new(configuration, recordBattleQuerySimulationRequests: false);
        runner.Initialize(configuration, 1, null, new() { RecordReplay = false, AddInputInterceptor = false });
        runner.StartMatch();
        var state = runner.Match.GetState();

        var place = new StrikingPlaces(runner).FindBest(Find(own[0].At), Find(others[0].At), ability)!;

        Assert.Equal(expected, place.TileToPosition().ToString());

        // Units are found by their main tile, and First throws if nobody stands there, so a wrong
        // set-up fails here.
        IEntity Find((int Column, int Row) at) => state.GetPool(EntityPool.AliveUnits).First(it => it.GetMainTile(state)!.TileToPosition() is var there && there.Column == at.Column && there.Row == at.Row);
    }

    /// <summary>
    /// For example, "skorrC1Reaver:5@4/5" becomes the id "skorrC1Reaver:5", column 4 and row 5; the
    /// part after the colon stays in the id.
    /// </summary>
    private static List<(string Id, (int Column, int Row) At)> Read(string units) =>
        [.. units.Split(' ').Select(unit => unit.Split('@', '/')).Select(parts => (parts[0], (int.Parse(parts[1]), int.Parse(parts[2]))))];
}
