/*
 * Collects what happens in a test battle as counted facts, so that two runs can be compared. Watch
 * and WatchGround must register units and tiles before the steps run, because Action finds owners
 * by their ids. During the battle StartGroup and Action work together to count effects and changes
 * of health, and Finish adds the final state of the watched units. All facts go into _amounts,
 * which Has and Compare read.
 */
using System.Text;
using KalnCore;

namespace KalnBattle;

/// <summary>Describes the results of a test battle in short texts, such as "A hurt", "u Attack" or "ground Fire". Each has an amount, so that two battles can be compared.</summary>
internal sealed class TestBattleNotes : LoggerBase, IStreamListener, IStreamCacheListener
{
    private static readonly StatType[] _stats =
    [
        StatType.Attack, StatType.Movement, StatType.Range, StatType.Armor, StatType.FixedArmor, StatType.Shield, StatType.BlockChance, StatType.BlockDamage, StatType.CriticalChance,
        StatType.CriticalDamage, StatType.EvasionChance, StatType.ExtraHits, StatType.ExtraHitsMelee, StatType.ExtraPierceMelee, StatType.ExtraPierceRanged, StatType.ExtraRange, StatType.ExtraMaxDamage,
    ];

    /// <summary>Steps that concern players or machines instead of units.</summary>
    private static readonly HashSet<StepType> _ofPlayers =
    [
        StepType.ChangePlayerReinforcement, StepType.AddReinforcementShield, StepType.ChangeResurrectDraftingPoints, StepType.LootInfo, StepType.UnitFled, StepType.AttackTile, StepType.AddVictoryPoints,
        StepType.MachineHit, StepType.RemoveMachine, StepType.TerritoryCapture,
    ];

    /// <summary>
    /// Also decides which units are watched. Other living units only count as "+unit" at the end.
    /// </summary>
    private readonly Dictionary<EntityId, string> _names = [];
    /// <summary>
    /// The health after the last change, from which Action calculates the next difference.
    /// </summary>
    private readonly Dictionary<EntityId, int> _health = [];
    private readonly HashSet<EntityId> _ground = [];
    /// <summary>
    /// Amounts of the same fact add up. If "A hurt" is 15 here and 10 in the other battle, Compare
    /// returns "A hurt"; the other way round it returns "less A hurt".
    /// </summary>
    private readonly Dictionary<string, int> _amounts = [];

    /// <summary>The name of the last group. An effect starts a group with its name before it reaches its owner.</summary>
    private string? _effect;

    public StringBuilder Output { get; } = new();

    /// <summary>The errors that the battle has logged.</summary>
    public List<string> Errors { get; } = [];

    /// <summary>
    /// Output takes whole groups, so single lines are not needed.
    /// </summary>
    public bool WantsLines => false;

    /// <summary>
    /// The current health is the base for the first difference, so damage before this call is not
    /// counted.
    /// </summary>
    public void Watch(string name, IEntity unit) => (_names[unit.Id], _health[unit.Id]) = (name, unit.GetStat(StatType.Health, StatPart.Current));
    public void WatchGround(IEnumerable<IEntity> tiles) => _ground.UnionWith(tiles.Select(tile => tile.Id));

    public void Action(StepType actionType, EntityId entityId, OrderedDictionary<TagKey, int> tags)
    {
        // The name of the effect comes from the group that started last. An owner that is neither
        // a watched tile nor a watched unit is ignored.
        if (actionType == StepType.ReceiveEffect && (_ground.Contains(entityId) ? "ground" : _names.GetValueOrDefault(entityId)) is { } owner) Count($"{owner} {_effect}");
        if (_ofPlayers.Contains(actionType)) Count($"{actionType}");
        // An entity that is not a watched unit is taken for a machine here.
        if (actionType == StepType.ChangeAbility && !_names.ContainsKey(entityId) && tags.GetValueOrDefault(TagKey.UnitStats_ActiveAbility_RemainingCooldownTurns) > 0) Count("machine waits");
        if (!_names.TryGetValue(entityId, out var name) || !tags.TryGetValue(TagKey.UnitStats_RemainingHealth, out var health)) return;
        // A fall from 80 to 65 counts 15 as "hurt", and 65 becomes the new base. Healing back to
        // 80 counts 15 as "healed", so both remain visible although the health ends where it
        // began.
        var change = health - _health[entityId];
        if (change != 0) Count($"{name} {(change < 0 ? "hurt" : "healed")}", Math.Abs(change));
        _health[entityId] = health;
    }

    /// <summary>
    /// Call this once, after the last step. A second call would add all amounts again.
    /// </summary>
    public void Finish(IMatchState state)
    {
        foreach (var (id, name) in _names)
        {
            var unit = state.Get(id);
            if (unit?.IsAlive(state) != true)
            {
                // A unit that is dead or no longer in the state gets only this fact, as its other
                // values are skipped.
                Count($"{name} dead");
                continue;
            }
            foreach (var stat in _stats) Count($"{name} {stat}", unit.GetStat(stat, StatPart.Current));
            foreach (var trait in unit.GetComponent<UnitComponent>().Traits) Count($"{name} is {trait}");
            Count($"{name} at {unit.GetMainTile(state)?.TileToPosition()}");
            Count($"{name} of {unit.GetCurrentPlayer(state)?.GetPlayerComponent()?.Name}");
            if (!unit.GetComponent<UnitFlagsComponent>().TurnEnded()) Count($"{name} ready");
            // Regular attacks are left out. Two other usable abilities give "able" the amount 2.
            foreach (var ability in unit.GetComponent<ActiveAbilityComponent>().Abilities)
                if (ability.CanStillBeUsed && !StaticBattleRules.ActiveAbility.IsRegularAttack(ability.AbilityName)) Count($"{name} able");
        }
        foreach (var unit in state.GetPool(EntityPool.AliveUnits))
            if (!_names.ContainsKey(unit.Id)) Count("+unit");
    }

    /// <summary>
    /// The space makes sure that the whole last word matches, for any owner.
    /// </summary>
    public bool Has(EffectType effect) => _amounts.Keys.Any(fact => fact.EndsWith($" {effect}", StringComparison.Ordinal));

    /// <summary>The results that differ from those of the other battle. Lower amounts are marked with "less".</summary>
    public List<string> Compare(TestBattleNotes other) =>
    [
        .. _amounts.Where(it => it.Value > other._amounts.GetValueOrDefault(it.Key)).Select(it => it.Key),
        .. other._amounts.Where(it => it.Value > _amounts.GetValueOrDefault(it.Key)).Select(it => "less " + it.Key),
    ];

    /// <summary>
    /// The name stays until the next group starts, because FinishGroup does not clear it.
    /// </summary>
    public void StartGroup(GroupType groupType, EntityId entityId, string? sourceId, EntityId? initialTarget) => _effect = sourceId;
    public void FinishGroup() { }
    public void OnStreamCacheRootGroupFinished(string group) => Output.Append(group);
    public void OnStreamCacheLineAdded(string line) { }

    protected override void Add(LogTopic topic, LogLevel level, string message, string? payload)
    {
        // Some traits refer to abilities that do not exist, so this error is ignored.
        if (level >= LogLevel.Error && !message.StartsWith("Can not load", StringComparison.Ordinal)) Errors.Add($"{message} {payload}".TrimEnd());
    }

    private void Count(string fact, int amount = 1) => _amounts[fact] = _amounts.GetValueOrDefault(fact) + amount;
}
