using KalnCore;

namespace KalnBattle;

// Conditions about positions, distances, teams and turns.

public sealed class AreFriendsAbilityTrigger(ITargetsSelector unit1, ITargetsSelector unit2, IBattleQuery query, UnitTeamSelectionType selectionType)
    : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        unit1.SelectActor(entities, UnitSelectionType.Any) is { } first && unit2.SelectActor(entities, UnitSelectionType.Any) is { } second &&
        query.AreFriends(first, second, selectionType);
}

/// <summary>Whether each unit of the first selection is next to each unit of the second.</summary>
public sealed class IsAdjacentAbilityTrigger(ITargetsSelector selector1, ITargetsSelector selector2, UnitSelectionType selectionType, IBattleQuery query)
    : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        var first = selector1.SelectAllUnits(entities, selectionType);
        var second = selector2.SelectAllUnits(entities, selectionType);
        if (first.Count == 0 || second.Count == 0) return false;
        foreach (var unit in first)
            foreach (var other in second)
                if (!query.AreEntitiesAdjacent(unit, other))
                    return false;
        return true;
    }
}

public sealed class IsChargingTrigger(IBattleQuery query, TargetsSelector caster, TargetsSelector target, UnitSelectionType unitSelectionType)
    : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        IEntity? charging = caster.SelectUnit(entities, unitSelectionType), charged = target.SelectUnit(entities, unitSelectionType);
        return charging != null && charged != null && query.IsCharging(charging, charged);
    }
}

/// <summary>Whether any tile of the first selection is in range of any tile of the second.</summary>
public sealed class IsInRangeAbilityTrigger(ITargetsSelector selector1, ITargetsSelector selector2, IAmountFormula range) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        int reach = range.Calculate(entities);
        foreach (var tile in selector1.SelectTiles(entities))
        {
            var position = tile.GetComponent<PositionComponent>();
            // The selection runs again for each tile, because a random one has to draw each time.
            foreach (var other in selector2.SelectTiles(entities))
                if (position.Distance(other.GetComponent<PositionComponent>()) <= reach)
                    return true;
        }
        return false;
    }
}

public sealed class IsInStraightLineTrigger(ITargetsSelector fromSelector, ITargetsSelector toSelector, IBattleQuery query) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        IEntity? from = fromSelector.SelectFirst(entities), to = toSelector.SelectFirst(entities);
        return from != null && to != null && query.IsOnStraightLine(from, to);
    }
}

/// <param name="team">An entity of the team that has the aura.</param>
public sealed class IsInAuraRangeTrigger(IMatchState state, IBattleQuery query, EffectType effectType, ITargetsSelector target, ITargetsSelector team)
    : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        target.SelectFirst(entities) is { } covered && team.SelectFirst(entities) is { } member &&
        query.IsInTeamAuraRange(effectType, member.GetCurrentTeamId(state), covered);
}

/// <summary>Whether the unit's regular attack reaches the target from where it stands.</summary>
public sealed class IsInAttackRangeAbilityTrigger(ITargetsSelector rangedUnit, ITargetsSelector target, IMatchState state, IBattleQuery query) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        IEntity? attacker = rangedUnit.SelectUnit(entities), attacked = target.SelectUnit(entities);
        return attacker != null && attacked != null &&
            query.IsValidTarget(attacker, attacker.GetUnitPosition(state), attacked, attacker.GetNormalAttackType());
    }
}

/// <summary>Whether the unit can reach the target from its position, with its attack or any ability that it can use now.</summary>
public sealed class IsInAttackOrAbilityRangeTrigger(ITargetsSelector attacker, ITargetsSelector target, IMatchState state, IBattleQuery query) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        IEntity? user = attacker.SelectUnit(entities), attacked = target.SelectUnit(entities);
        if (user == null || attacked == null) return false;
        var position = user.GetUnitPosition(state);
        foreach (var ability in user.GetComponent<ActiveAbilityComponent>().Abilities)
            if (ability.CanCurrentlyBeUsed && query.IsValidTarget(user, position, attacked, ability.AbilityName))
                return true;
        return false;
    }
}

/// <summary>Base of the conditions for melee and ranged attacks.</summary>
/// <param name="casterTiles">The caster's tiles; null for those of the event, or else its current ones.</param>
/// <param name="target">The target; null for that of the event.</param>
public abstract class AAttackRangeTypeTrigger(
    IMatchState state, IKalnLogger logger, IAbilityTypeSelector ability, ITargetsSelector? casterTiles, ITargetsSelector? target) : AbilityTrigger
{
    public sealed override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        var type = ability.Select(entities);
        if (type == null) logger.Log($"ability type not defined when evaluating {GetType().Name}", LogTopic.BattleLogic, LogLevel.Error);
        var position = casterTiles != null ? new UnitPosition(casterTiles.SelectTiles(entities))
            : entities.HasCasterPosition ? entities.CasterPosition
            : entities.Caster?.GetUnitPosition(state) ?? UnitPosition.NullPosition();
        return Holds(type, position, target != null ? target.SelectFirst(entities) : entities.Target);
    }

    protected abstract bool Holds(AbilityOrEffect? ability, UnitPosition casterPosition, IEntity? target);
}

public sealed class IsMeleeAttackAbilityTrigger(
    IMatchState state, IBattleQuery query, IKalnLogger logger, IAbilityTypeSelector ability, ITargetsSelector? casterTiles = null,
    ITargetsSelector? target = null)
    : AAttackRangeTypeTrigger(state, logger, ability, casterTiles, target)
{
    protected override bool Holds(AbilityOrEffect? ability, UnitPosition casterPosition, IEntity? target) =>
        query.IsMeleeAttack(ability, casterPosition, target);
}

public sealed class IsRangedAttackAbilityTrigger(
    IMatchState state, IBattleQuery query, IKalnLogger logger, IAbilityTypeSelector ability, ITargetsSelector? casterTiles = null,
    ITargetsSelector? target = null)
    : AAttackRangeTypeTrigger(state, logger, ability, casterTiles, target)
{
    protected override bool Holds(AbilityOrEffect? ability, UnitPosition casterPosition, IEntity? target) =>
        query.IsRangedAttack(ability, casterPosition, target);
}

/// <summary>Whether caster and target are in melee, at the positions in the event, or else at their current ones.</summary>
public sealed class IsMeleePositionAbilityTrigger(IBattleQuery query) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        if (entities.HasCasterPosition)
            return entities.HasTargetPosition
                ? query.AreUnitsInMelee(entities.CasterPosition, entities.TargetPosition)
                : query.AreUnitsInMelee(entities.CasterPosition.Tiles, entities.Target);
        return entities.HasTargetPosition
            ? query.AreUnitsInMelee(entities.TargetPosition.Tiles, entities.Caster)
            : query.AreUnitsInMelee(entities.Caster, entities.Target);
    }
}

/// <summary>Whether terrain hides each target from each of the other entities; true when one selection is empty.</summary>
public sealed class IsObscuredAbilityTrigger(IMatchState state, ITargetingQuery targetingQuery, ITargetsSelector from, ITargetsSelector target) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        var observers = from.Select(entities);
        var targets = target.Select(entities);
        foreach (var observer in observers)
        {
            var tile = observer.GetMainTile(state);
            foreach (var hidden in targets)
                if (!targetingQuery.HasTilesObscuringTerrain(observer, tile, hidden, default))
                    return false;
        }
        return true;
    }
}

public sealed class IsInTeamTrigger(IMatchState state, ITargetsSelector unitSelector, TeamId team) : AUnitTrigger(unitSelector, UnitSelectionType.Any)
{
    protected override bool Holds(IEntity unit) => unit.GetCurrentTeamId(state) == team;
}

/// <summary>Whether the current player is of another team than the unit's own player.</summary>
public sealed class IsEnemyTurnTrigger(IMatchState state, ITargetsSelector unit) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        unit.SelectFirst(entities).GetOriginalPlayerComponent(state) is { } own && state.GetCurrentPlayer().GetPlayerComponent() is { } current &&
        own.TeamId != current.TeamId;
}

/// <summary>Whether it is the turn of the selected player, or of the players of all selected units; true when nothing is selected.</summary>
public sealed class IsTurnOfUnitTrigger(ITargetsSelector selector) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        if (entities.ActivePlayer is not { } player) return false;
        if (selector.SelectFirst(entities) is { } first && first.IsPlayer()) return first.Id == player.Id;
        foreach (var actor in selector.SelectUniqueActors(entities, UnitSelectionType.Any))
            if (actor.GetCurrentOwnerEntityId() != player.Id)
                return false;
        return true;
    }
}

public sealed class IsPlayerOfTypeTrigger(ITargetsSelector player, PlayerType playerType) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        player.SelectFirst(entities).GetPlayerComponent()?.Type == playerType;
}

/// <summary>Whether the current player's machine stands at this position.</summary>
public sealed class IsPositionMachineForPlayerTrigger(IMatchState state, IBattleQuery battleQuery, MachineOfWarPosition position) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        state.GetCurrentPlayer() is { } player && battleQuery.GetPositionMachineForPlayer(player) == position;
}
