/*
 * Builds battles and looks up abilities for tests straight from the game content. An index from
 * ability name to one owning unit is filled once at construction; listing abilities and finding an
 * owner read that index, while battles and ability configurations come from the two content
 * helpers created beside it.
 */
using KalnBattle;

namespace KalnMeta;

/// <summary>Test battles with the rules, units and abilities of the content.</summary>
public sealed class TestBattleContent(GameContent content) : ITestBattleContent
{
    private readonly ContentBattles _battles = new(content);
    private readonly UnitProgression _units = ContentBattles.CreateUnitProgression(content, new UnitProgressionData());
    private readonly Dictionary<string, string> _owners = FindOwners(content);

    /// <summary>All abilities that some unit has.</summary>
    public IEnumerable<string> Abilities => _owners.Keys;

    /// <summary>
    /// The first board is used for every battle, so the content must have at least one.
    /// </summary>
    public BattleConfiguration CreateBattle(IReadOnlyList<string> own, IReadOnlyList<string> others) => _battles.CreateBattle(_battles.Boards[0], own, others, PlayerType.Human);

    public AbilityConfiguration? GetAbility(string name) => _units.GetAbilityConfig(name);

    /// <summary>Finds a unit with the ability, preferably one that can fight alone.</summary>
    public string? FindOwner(string ability) => _owners.GetValueOrDefault(ability);

    private static Dictionary<string, string> FindOwners(GameContent content)
    {
        Dictionary<string, string> owners = [];
        var units = content.Config.units;
        // Fighters go first because TryAdd keeps the first owner: an ability shared by a fighter
        // and a summon stays with the fighter. A fighter outside the lineup must be among the
        // NPCs.
        foreach (var id in new ContentBattles(content).Fighters) Add(id, units.lineup.TryGetValue(id, out var hero) ? hero : units.npc[id]);
        foreach (var (id, unit) in units.lineup) Add(id, unit);
        foreach (var (id, unit) in units.npc) Add(id, unit);
        foreach (var (id, unit) in units.summons) Add(id, unit);
        return owners;

        void Add(string id, BaseUnitConfigDto unit)
        {
            // A missing ability list counts as empty.
            foreach (var name in (unit.activeAbilities ?? []).Concat(unit.passiveAbilities ?? [])) owners.TryAdd(name, id);
        }
    }
}
