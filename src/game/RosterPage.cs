/*
 * Lists each fighter of the content once, with a function that makes its model. Unit
 * configurations come out of battles, so Find sets up battles just to collect their units, then
 * sorts these by faction and id.
 */
using Art;
using Engine;
using KalnBattle;
using KalnClient;
using KalnMeta;

namespace Kaln;

/// <summary>All heroes and enemies of the game, as they stand on the board.</summary>
internal sealed class RosterPage : ModelPage
{
    private const int Sides = 2, Side = 5;

    public override string Name => "units";
    public override int Order => 13;
    protected override int Columns => 4;

    /// <summary>
    /// Find creates many battles, so its list is kept after the first read.
    /// </summary>
    protected override IReadOnlyList<(string Name, Func<SceneObject> Make)> Models => field ??= Find();

    private static List<(string, Func<SceneObject>)> Find()
    {
        var content = new ContentBattleSource().Content;
        ContentBattles battles = new(content);
        List<UnitConfiguration> units = [];
        // Ten fighters make a battle, five a side. With 23 fighters the last battle has three
        // against none, so the first of them also fills the empty side. Units that are not among
        // the ten are dropped.
        foreach (var some in battles.Fighters.Chunk(Side * Sides))
            units.AddRange(battles.CreateBattle(battles.Boards[0], [.. some.Take(Side)],
                [.. some.Skip(Side).DefaultIfEmpty(some[0])]).Units.Where(unit => some.Contains(UnitNamingConventions.GetUnitIdWithoutLevel(unit.Id))));
        // Removes fighters that stood on both sides.
        units = [.. units.DistinctBy(unit => UnitNamingConventions.GetUnitIdWithoutLevel(unit.Id))];
        UnitArt.Know(units);
        return [.. units.OrderBy(unit => unit.Faction, StringComparer.Ordinal).ThenBy(unit => unit.Id, StringComparer.Ordinal)
            .Select(unit => (NameOf(UnitNamingConventions.GetUnitIdWithoutLevel(unit.Id)), (Func<SceneObject>)(() =>
        {
            var model = UnitArt.Model(UnitArt.Look(unit.Id));
            model.Transform.LocalAngles = new(0, 205, 0);
            UnitArt.FightFor(model, isFriend: false);
            return model;
        })))];
    }

    private static string NameOf(string id) => Terms.TryGet($"Units/{id}_ShortName", out var name) || Terms.TryGet($"Units/{id}_Name", out name) ? name : id;
}
