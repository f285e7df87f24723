using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Knows what developers may put into their battles.</summary>
public sealed class SandboxScreen : MainNavigationMenu
{
    private readonly List<string> _blacklistedUnitIds = ["*LootObj*", "*Boss*", "skorrNpc1TutWarrior", "skorrNpc2TutFlensedOne"];
    private IUnitProgression _units = null!;
    private GameConfigDto _gameConfig = null!;

    public void Init(IUnitProgression unitProgression, GameConfigDto gameConfig) => (_units, _gameConfig) = (unitProgression, gameConfig);

    /// <summary>Heroes as good as they get while they are rare, then enemies who are not the same under another name.</summary>
    public List<IUnitModel> WhitelistedUnits
    {
        get
        {
            List<IUnitModel> units = [];
            var heroLevel = _units.GetMaxHeroProgressionLevelForRarity(UnitRarity.Rare);
            using (var heroes = _units.GetAllUnitsAndMachines())
            {
                foreach (var hero in heroes)
                    if (IsOffered(hero)) units.Add(new HotseatUnitModel(hero.Id, _units, UnitRarity.Rare, heroLevel));
            }
            foreach (var npc in _units.GetAllNpcsAtLevel(_units.GetMaxHeroProgressionLevelForRarity(UnitRarity.Legendary)))
            {
                var id = UnitNamingConventions.GetUnitIdWithoutLevel(npc.Id);
                if (IsOffered(npc) && !units.Exists(unit => id.Contains(unit.Id, StringComparison.Ordinal) || unit.Id.Contains(id, StringComparison.Ordinal))) units.Add(npc);
            }
            return units;
        }
    }

    /// <summary>Those on which players meet.</summary>
    public List<SandboxBattleOption> AvailablePvpBoards => [.. (_gameConfig.battles.pvpBoards ?? []).Select(board => new SandboxBattleOption(board.BoardId!, board.SpawnPointsSet)).Distinct()];

    /// <param name="blacklistedUnitIds">A star at an end stands for any letters.</param>
    public static bool IsBlacklisted(string unitId, List<string> blacklistedUnitIds, bool blackListPowerUps)
    {
        var id = UnitNamingConventions.GetUnitIdWithoutLevel(unitId);
        return blacklistedUnitIds.Exists(Matches) || blackListPowerUps && id.Contains("powup", StringComparison.Ordinal);

        bool Matches(string pattern)
        {
            var core = pattern.Replace("*", "");
            return (pattern.StartsWith('*'), pattern.EndsWith('*')) switch
            {
                (true, true) => id.Contains(core, StringComparison.Ordinal),
                (true, false) => id.EndsWith(core, StringComparison.Ordinal),
                (false, true) => id.StartsWith(core, StringComparison.Ordinal),
                _ => id == pattern,
            };
        }
    }

    private bool IsOffered(IUnitModel unit) => !unit.IsMachineOfWar() && !IsBlacklisted(unit.Id, _blacklistedUnitIds, blackListPowerUps: true);
}
