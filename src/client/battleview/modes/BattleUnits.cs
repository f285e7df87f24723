/*
 * Answers questions about heroes and units from a battle's own configuration, so that code written
 * for a player's progression also works without one. The constructor turns each configured unit
 * into a model and stores it under its IDs. Progression is an object made by Answers, which passes
 * the name and arguments of each called member to a function; that function looks up units through
 * GetUnit or asks the optional delegates. Questions without a case of their own get null.
 */
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Provides the units of a battle as an <see cref="IUnitProgression"/>, for battles without a player who owns heroes. Only the members that a battle needs return values.</summary>
public sealed class BattleUnits
{
    /// <summary>
    /// Each model is stored under the full ID and under the ID without level.
    /// </summary>
    private readonly Dictionary<string, IUnitModel> _units = [];
    private readonly IUnitProgression? _others;

    /// <param name="others">Answers for units that are not in the battle; null without them.</param>
    public BattleUnits(BattleConfiguration battle, IUnitProgression? others = null)
    {
        _others = others;
        // The function reads the fields and delegates when a question comes, so the units added
        // below and the delegates set after construction are still taken into account.
        Progression = Answers.Create<IUnitProgression>((question, arguments) => question switch
        {
            nameof(IUnitProgression.GetVisualUnitId) or nameof(IUnitProgression.GetQuestUnitId) => arguments[0],
            nameof(IUnitProgression.GetUnitOfAnyKind) or nameof(IUnitProgression.GetUnit) or nameof(IUnitProgression.GetNpcUnit) => GetUnit((string)arguments[0]),
            // None of the units is a hero that the player can improve.
            nameof(IUnitProgression.IsNpcConfig) => true,
            nameof(IUnitProgression.GetAbilityConfig) when arguments is [string name, KalnBattle.AbilityState state] => GetAbilityConfig?.Invoke(name, state),
            nameof(IUnitProgression.GetDifficultyIndexForPower) => Difficulty?.Invoke((int)arguments[0], (int)arguments[1]),
            _ => null,
        });
        foreach (var unit in battle.Units)
        {
            var model = CreateModel(unit);
            // TryAdd keeps the first entry. If a unit occurs at level 3 and then at level 5, each
            // is found by its full ID, but the ID without level gives the level 3 model.
            _units.TryAdd(unit.Id, model);
            _units.TryAdd(model.Id, model);
        }
    }

    public IUnitProgression Progression { get; }

    /// <summary>Returns the difficulty from 0 to 3 for the enemy's power and the player's.</summary>
    public Func<int, int, int>? Difficulty { get; init; }
    public Func<string, KalnBattle.AbilityState, StatefulAbilityConfiguration>? GetAbilityConfig { get; set; }

    /// <summary>
    /// Tries the exact ID, then the ID without level, then the other progression. A level that
    /// isn't in the battle therefore gets the model of the same unit at another level before the
    /// others are asked.
    /// </summary>
    private IUnitModel? GetUnit(string unitId) =>
        _units.GetValueOrDefault(unitId) ?? _units.GetValueOrDefault(UnitNamingConventions.GetUnitIdWithoutLevel(unitId)) ?? _others?.GetUnitOfAnyKind(unitId);

    private static IUnitModel CreateModel(UnitConfiguration unit)
    {
        var id = UnitNamingConventions.GetUnitIdWithoutLevel(unit.Id);
        var isMachine = unit.Traits.Contains(UnitTrait.MachineOfWar);
        // Properties and stats are built once per model, so repeated questions return the same
        // objects.
        UnitProperties properties = new() { FactionId = unit.Faction, Affinity = unit.Affinity, Class = unit.Class, Traits = unit.Traits, IsMachineOfWar = isMachine };
        UnitStats stats = new()
        {
            Health = unit.Health, Damage = unit.Damage, DamageType = unit.DamageType, Armor = unit.Armor, FixedArmor = unit.FixedArmor, ArmorType = unit.ArmorType,
            Shield = unit.Shield, CritDamage = unit.CritDamage, CritChance = unit.CritChance, BlockDamage = unit.BlockDamage, BlockChance = unit.BlockChance,
            Range = unit.Range, Movement = unit.Movement, NumberOfMembers = unit.NumberOfMembers, Weapons = unit.Weapons,
        };
        // A property is asked for by the name of its getter, which C# prefixes with get_, while a
        // method is asked for by its plain name. A new case must follow the same rule, or it is
        // never matched.
        return Answers.Create<IUnitModel>((question, _) => question switch
        {
            "get_" + nameof(IUnitModel.Id) or "get_" + nameof(IUnitModel.QuestUnitId) => id,
            "get_" + nameof(IUnitModel.VisualId) => string.IsNullOrEmpty(unit.VisualId) ? id : unit.VisualId,
            "get_" + nameof(IUnitModel.UnitId) => new UnitConfigId(id, unit.Level, false),
            nameof(IUnitModel.GetProperties) => properties,
            nameof(IUnitModel.GetStats) => stats,
            nameof(IUnitModel.GetPower) => unit.Power,
            nameof(IUnitModel.GetAbilityVariablesMultiplierPercentage) => 100,
            nameof(IUnitModel.IsMachineOfWar) => isMachine,
            _ => null,
        });
    }
}
