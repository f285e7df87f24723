using KalnBattle;
using KalnBattle.AI;

namespace Kaln;

/// <summary>What a unit did instead of taking a chance, and which enemy it spared.</summary>
public sealed record Missed(string Unit, string Did, string Enemy);

/// <summary>Counts what normal attacks of the computer's units could have done in a battle.</summary>
public sealed class Chances
{
    /// <summary>How often a unit could kill an enemy for certain.</summary>
    public int Kills;

    /// <summary>How often a unit could hurt a wounded enemy.</summary>
    public int Wounded;

    /// <summary>Turns in which a unit could have killed an enemy but neither killed nor attacked one of those.</summary>
    public readonly List<Missed> MissedKills = [];

    /// <summary>Turns in which a unit could have hurt a wounded enemy but only moved or stood still.</summary>
    public readonly List<Missed> MissedWounded = [];

    /// <summary>What units lost to their own side and to dangerous ground, and whether they died of it.</summary>
    public readonly List<(bool IsFirstSide, string By, int Lost, bool Died)> OwnHarm = [];
}

/// <summary>How badly the first side was hurt.</summary>
public sealed class Wounds
{
    /// <summary>The least health that one of its units had left, in percent.</summary>
    public int LeastHealthPct = 100;

    /// <summary>What each blow took, and in which round.</summary>
    public readonly List<(string By, int Round, int Lost)> Blows = [];

    /// <summary>The enemies who have hurt a unit of the first side.</summary>
    public readonly HashSet<EntityId> By = [];

    /// <summary>In which round each enemy fell, and whether it had hurt nobody by then.</summary>
    public readonly Dictionary<EntityId, (int Round, bool IsUnused)> Beaten = [];

    /// <summary>The damage by each kind of enemy.</summary>
    public readonly Dictionary<string, int> Dealt = [];
}

/// <summary>Records what enemies do to the first side.</summary>
public sealed class WoundsListener(IMatchState state, Wounds wounds) : IStreamListener
{
    public void StartGroup(GroupType groupType, EntityId entityId, string? sourceId, EntityId? initialTarget) { }
    public void FinishGroup() { }

    public void Action(StepType actionType, EntityId entityId, OrderedDictionary<TagKey, int> tags)
    {
        if (actionType != StepType.UnitDamaged || state.Get(entityId) is not { } unit) return;
        var round = state.GetAmountOfTurnsEndedWithoutPlayerType([PlayerType.Environment]) / 2 + 1;
        if (unit.GetCurrentOwnerEntityId() != state.GetPlayers().First(player => player.GetPlayerComponent()!.Type != PlayerType.Environment).Id)
        {
            var kind = UnitNamingConventions.GetUnitIdWithoutLevel(unit.GetUnitId());
            wounds.Dealt[kind] = wounds.Dealt.GetValueOrDefault(kind) + tags.GetValueOrDefault(TagKey.Amount);
            if (unit.GetStat(StatType.Health, StatPart.Current) <= 0 && !unit.HasTrait(UnitTrait.Summon) && !unit.IsIrrelevantObject()) wounds.Beaten.TryAdd(entityId, (round, !wounds.By.Contains(entityId)));
            return;
        }
        if (!unit.HasTrait(UnitTrait.Hero)) return;
        wounds.LeastHealthPct = Math.Min(wounds.LeastHealthPct, Math.Max(0, unit.GetStat(StatType.Health, StatPart.Current) * 100 / unit.GetStat(StatType.Health, StatPart.Maximum)));
        wounds.By.Add((EntityId)tags.GetValueOrDefault(TagKey.Attacker_Id));
        wounds.Blows.Add((OwnHarmListener.NameOf(tags), round, tags.GetValueOrDefault(TagKey.Amount)));
    }
}

/// <summary>Records what the computer's units do to their own side.</summary>
public sealed class OwnHarmListener(IMatchState state, Chances chances) : IStreamListener
{
    public void StartGroup(GroupType groupType, EntityId entityId, string? sourceId, EntityId? initialTarget) { }
    public void FinishGroup() { }

    public void Action(StepType actionType, EntityId entityId, OrderedDictionary<TagKey, int> tags)
    {
        if (actionType != StepType.UnitDamaged || state.Get(entityId) is not { } unit || unit.IsIrrelevantObject() || unit.CurrentOwnerIsEnvironment(state)) return;
        var caster = state.Get((EntityId)tags.GetValueOrDefault(TagKey.Attacker_Id));
        if (caster?.IsUnit() == true && (!caster.IsFriend(unit, state) || caster.HasFriendlyFire(state))) return;
        var isFirst = unit.GetCurrentOwnerEntityId() == state.GetPlayers().First(player => player.GetPlayerComponent()!.Type != PlayerType.Environment).Id;
        chances.OwnHarm.Add((isFirst, NameOf(tags), tags.GetValueOrDefault(TagKey.Amount), unit.IsDead(state)));
    }

    public static string NameOf(OrderedDictionary<TagKey, int> tags) =>
        tags.TryGetValue(TagKey.Active_Ability_Type, out var active) ? $"{(ActiveAbilityType)active}"
        : tags.TryGetValue(TagKey.Passive_Ability_Type, out var passive) ? $"{(TriggeredAbilityType)passive}"
        : tags.TryGetValue(TagKey.Effect_Type, out var effect) ? $"{(EffectType)effect}" : "?";
}

/// <summary>Compares the computer's decisions with its chances, without changing the battle.</summary>
public sealed class ComputerJudge(KalnRunner runner, Chances chances) : IAiInputMessageListener
{
    private readonly IMatchState _state = runner.Match.GetState();
    private readonly List<IEntity> _victims = [];
    private IEntity? _unit, _wounded;
    private List<IEntity> _enemies = [];
    private string _did = "";
    private bool _triedToKill;
    private int _enemiesHealth;

    public void Listen(IInputMessage message)
    {
        var id = message switch
        {
            MoveUnitMessage { SkipFlags: false } move => move.UnitId,
            ActiveAbilityMessage { SkipFlags: false } use => use.CasterId,
            FinishUnitTurnMessage finish => finish.UnitId,
            EndTurnMessage => EntityId.NO_ENTITY,
            _ => _unit?.Id ?? EntityId.NO_ENTITY,
        };
        if (id != (_unit?.Id ?? EntityId.NO_ENTITY))
        {
            Judge();
            Begin(id);
        }
        if (message is not ActiveAbilityMessage { SkipFlags: false } ability) return;
        _did = ability.ActiveAbilityType.ToString();
        _triedToKill |= _victims.Exists(victim => victim.Id == ability.TargetId);
    }

    private void Judge()
    {
        // A unit that was killed on its way has missed nothing.
        if (_unit?.IsDead(_state) != false) return;
        if (_victims.Count > 0)
        {
            chances.Kills++;
            if (!_triedToKill && _enemies.TrueForAll(enemy => !enemy.IsDead(_state))) chances.MissedKills.Add(Miss(_victims[0]));
        }
        if (_wounded != null)
        {
            chances.Wounded++;
            if (_did == "" && HealthOf(_enemies) >= _enemiesHealth) chances.MissedWounded.Add(Miss(_wounded));
        }
    }

    private void Begin(EntityId id)
    {
        (_unit, _wounded, _did, _triedToKill) = (_state.Get(id), null, "", false);
        _victims.Clear();
        if (_unit?.IsUnit() != true || _unit.IsDead(_state) || _unit.HasFlag(UnitFlag.ActiveAbilityUsed)) return;
        LookAround(_unit);
        // The answers cached here are out of date once the message is carried out.
        runner.InvalidateCaches();
    }

    private void LookAround(IEntity unit)
    {
        var query = runner.InternalBattleQuery;
        _enemies = _state.GetAllEnemyUnitsOfUnit(unit).Where(enemy => !enemy.IsDead(_state)).ToList();
        _enemiesHealth = HealthOf(_enemies);
        var attack = unit.GetNormalAttackType();
        if (unit.IsAbilityBlocked(attack) || !unit.GetComponent<ActiveAbilityComponent>().Abilities.Any(ability => ability.AbilityName == attack && ability.CanCurrentlyBeUsed)) return;
        foreach (var (position, targets) in query.GetAllValidTargetsFromAllPossibleMovementTiles(unit, attack).TargetsByPosition)
        {
            foreach (var target in targets)
            {
                // Objects and explosives do not count as chances, because the computer leaves them alone on purpose.
                if (!_enemies.Contains(target) || target.IsIrrelevantObject() || target.HasTriggeredAbility(TriggeredAbilityType.Explosive)) continue;
                var prediction = query.GetNormalAttackPrediction(unit, target, position);
                if (prediction.WillBeKill) _victims.Add(target);
                if (prediction.AccurateHealthDamage.Min > 0 && target.GetStat(StatType.Health, StatPart.Missing) > 0) _wounded = target;
            }
        }
    }

    private Missed Miss(IEntity enemy) => new(_unit!.GetUnitId(), _did, enemy.GetUnitId());
    private static int HealthOf(List<IEntity> units) => units.Sum(unit => unit.GetStat(StatType.Health, StatPart.Current));
}
