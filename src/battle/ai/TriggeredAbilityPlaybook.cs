using KalnCore;

namespace KalnBattle.AI;

/// <summary>
/// The base of playbooks of passive abilities. Those named after an ability type, with "Playbook" at the end, serve it without being
/// registered. One object serves all units of a battle, and keeps nothing of what it is asked.
/// </summary>
public abstract class TriggeredAbilityPlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType) : Judge, ITriggeredAbilityPlaybook where TAbility : class
{
    protected readonly TriggeredAbilityType TriggeredAbilityType = triggeredAbilityType;

    /// <summary>The part of the ability that has this class.</summary>
    protected TAbility Ability { get; private set; } = null!;

    public override void Init(JudgeServices services)
    {
        base.Init(services);
        Ability = GetAbility(TriggeredAbilityType)!;
    }

    public virtual void FilterMovementTiles(IEntity unit, ref List<UnitPosition> allMovementTiles) { }
    public virtual Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) => Fix64.Zero;
    public virtual Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) => Fix64.Zero;
    public virtual Fix64 CalculateRepairUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) => Fix64.Zero;
    public virtual Fix64 CalculateRepairUtilityForTarget(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) => Fix64.Zero;

    protected TAbility? GetAbility(TriggeredAbilityType abilityType)
    {
        foreach (var part in AbilitiesDatabase.GetTriggered(abilityType))
            if (part is TAbility ability) return ability;
        return null;
    }

    /// <summary>The empty state for a unit without the ability.</summary>
    protected static AbilityState GetAbilityState(IEntity unit, TriggeredAbilityType abilityType) => unit.GetAbilityState(abilityType) ?? default;

    /// <inheritdoc cref="GetAbilityState(IEntity, TriggeredAbilityType)"/>
    protected AbilityState GetAbilityState(IEntity unit) => GetAbilityState(unit, TriggeredAbilityType);

    /// <summary>Leaves the positions to which the way is longest.</summary>
    protected void FilterMovementTilesForMaxMovement(IEntity unit, ref List<UnitPosition> allMovementTiles)
    {
        var from = unit.GetMainTile(State);
        List<UnitPosition> kept = [];
        int longest = 0;
        foreach (var position in allMovementTiles)
        {
            int length = Query.GetPathTo(unit, from, position.MainTile)?.Count ?? 0;
            if (length < longest) continue;
            if (length > longest) kept.Clear();
            longest = length;
            kept.Add(position);
        }
        if (kept.Count > 0) allMovementTiles = kept;
    }

    protected Fix64 CalculateUtilityFromDamageEvent(ProbableDamageEvent damageEvent, IEntity caster, UnitPosition casterPosition) =>
        damageEvent.Probability * damageEvent.Weight * UtilitiesDatabase.GetUtility(UtilityType.Damage, UtilityConfigCollectionType.Default).EvaluateAttack(
            UtilityAttackCase.ForDamagePrediction(caster, casterPosition, damageEvent.Target, damageEvent.DamagePrediction, TriggeredAbilityType));

    protected bool IsMeleeAttack(UtilityAttackCase utilityCase) =>
        Query.IsMeleeAttack(utilityCase.AbilityType, utilityCase.CasterPosition, utilityCase.Target);

    protected static bool IsRegularAttack(UtilityAttackCase utilityCase) => utilityCase.IsNormalAttack();
}

/// <summary>
/// The base of playbooks of passive abilities whose owner likes, or dislikes, to stand beside friends or enemies. Give what a neighbour
/// is worth; 0 for one that does not matter.
/// </summary>
public abstract class AdjacentUnitPreferenceTriggeredAbilityPlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType)
    : TriggeredAbilityPlaybook<TAbility>(triggeredAbilityType) where TAbility : class
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        var player = utilityCase.Mover.GetCurrentOwnerEntityId();
        var friends = Query.GetAdjacentFriends(utilityCase.MovementPosition, player);
        friends.Remove(utilityCase.Mover);
        int sum = 0;
        if (friends.Count > 0)
        {
            var counted = FilterAdjacentFriends(friends);
            for (int i = 0; i < Math.Min(counted.Count, GetMaxAdjacentFriendsToCount()); i++) sum += GetAdjacentFriendUtility(counted[i], utilityConfig);
        }
        var enemies = Query.GetAdjacentEnemies(utilityCase.MovementPosition, player);
        if (enemies.Count > 0)
        {
            var counted = FilterAdjacentEnemies(enemies);
            for (int i = 0; i < Math.Min(counted.Count, GetMaxAdjacentEnemiesToCount()); i++) sum += GetAdjacentEnemyUtility(counted[i], utilityConfig);
        }
        return sum;
    }

    protected virtual int GetAdjacentFriendUtility(IEntity friend, UtilityConfig utilityConfig) => 0;
    protected virtual int GetAdjacentEnemyUtility(IEntity enemy, UtilityConfig utilityConfig) => 0;

    /// <summary>Only the first ones count.</summary>
    protected virtual int GetMaxAdjacentFriendsToCount() => int.MaxValue;

    /// <inheritdoc cref="GetMaxAdjacentFriendsToCount"/>
    protected virtual int GetMaxAdjacentEnemiesToCount() => int.MaxValue;

    protected virtual List<IEntity> FilterAdjacentFriends(List<IEntity> adjacentFriends) => adjacentFriends;
    protected virtual List<IEntity> FilterAdjacentEnemies(List<IEntity> adjacentEnemies) => adjacentEnemies;
}

/// <summary>The base of playbooks for the ways of one particular unit.</summary>
public abstract class AUnitSpecificBehaviourPlaybook() : TriggeredAbilityPlaybook<ITriggeredAbility>(TriggeredAbilityType.None), IUnitSpecificBehaviourPlaybook;
