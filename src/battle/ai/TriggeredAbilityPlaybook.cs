using KalnCore;

namespace KalnBattle.AI;

/// <summary>
/// Base of playbooks of passive abilities. A playbook that is named after the ability type, with "Playbook" at the end, needs no registration. One object
/// serves all units of a battle and stores nothing about the cases that it scores.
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

    /// <summary>The state of the ability; an empty one when the unit does not have it.</summary>
    protected static AbilityState GetAbilityState(IEntity unit, TriggeredAbilityType abilityType) => unit.GetAbilityState(abilityType) ?? default;

    /// <inheritdoc cref="GetAbilityState(IEntity, TriggeredAbilityType)"/>
    protected AbilityState GetAbilityState(IEntity unit) => GetAbilityState(unit, TriggeredAbilityType);

    /// <summary>Keeps only the positions with the longest path.</summary>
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
/// Base of playbooks of passive abilities whose owner prefers, or avoids, tiles next to friends or enemies. Subclasses give the utility of each adjacent unit; 0 when it does not matter.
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

    /// <summary>The number of adjacent friends that count at most.</summary>
    protected virtual int GetMaxAdjacentFriendsToCount() => int.MaxValue;

    /// <inheritdoc cref="GetMaxAdjacentFriendsToCount"/>
    protected virtual int GetMaxAdjacentEnemiesToCount() => int.MaxValue;

    protected virtual List<IEntity> FilterAdjacentFriends(List<IEntity> adjacentFriends) => adjacentFriends;
    protected virtual List<IEntity> FilterAdjacentEnemies(List<IEntity> adjacentEnemies) => adjacentEnemies;
}

/// <summary>Base of playbooks for the special behaviour of one kind of unit.</summary>
public abstract class AUnitSpecificBehaviourPlaybook() : TriggeredAbilityPlaybook<ITriggeredAbility>(TriggeredAbilityType.None), IUnitSpecificBehaviourPlaybook;
