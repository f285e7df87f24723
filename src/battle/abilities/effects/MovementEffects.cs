namespace KalnBattle;

// How far units get, how they arrive, and steps that they take out of turn.

/// <summary>A unit on its way in, which nobody can aim at before it has moved, used an ability or ended a turn on the board.</summary>
public abstract class ATeleportingEffect(AbilityOrEffect? sourceAbility) : UntargetableEffect(sourceAbility)
{
    public override int Priority => 1000;

    /// <summary>Marks the unit while it moves.</summary>
    protected abstract EffectType? GetMovingEffectType();

    // In its own turn the computer must see the unit as the others will see it afterwards.
    protected override AbilityTrigger CreateSimulationActiveCondition(IEntity effect) => SimulationActiveCondition;

    private AbilityTrigger SimulationActiveCondition => field ??=
        !DSL.IsOwnersTurn() | DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.ArrivedAtFinalTile) |
        (DSL.OwnerHasFinishedMinTurns(DSL.One, UnitSelectionType.Any) & DSL.IsEffectCreatedThisTurn(DSL.Effect));

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.UnitAfterMove => React(DSL.OwnerIsActor, GetRemoveEffectBehaviour(effect)),
            EventTriggerType.PreUnitMove => React(DSL.OwnerIsActor, GetAddMovingEffectBehaviour(effect)),
            // Without the effect a unit that is still away from the board would never come back.
            EventTriggerType.PreUnitAbility or EventTriggerType.UnitFinishedTurn => React(DSL.OwnerIsActor & DSL.HasTile(DSL.Owner), GetRemoveEffectBehaviour(effect)),
            _ => null,
        };

    private AbilityBehaviour GetAddMovingEffectBehaviour(IEntity effect) =>
        GetMovingEffectType() is { } type ? DSL.AddEffect(type, DSL.Direct(GetAbilityStateReference(effect)), DSL.Owner, turns: 1) : DSL.Nothing();
}

/// <summary>Marks a unit until it has moved.</summary>
public abstract class MovingEffect(AbilityOrEffect sourceAbility) : BaseEffect(sourceAbility)
{
    protected override AbilityTrigger EndsWhen => DSL.On(EventTriggerType.UnitAfterMove, ownerNeedsToBeAlive: false) & DSL.OwnerIsActor;
}

/// <summary>The unit arrives only in the last turn of the effect.</summary>
public sealed class FearOfTheUnseen_TeleportingInEffect() : ATeleportingEffect(ActiveAbilityType.FearOfTheUnseen)
{
    protected override EffectType? GetMovingEffectType() => EffectType.FearOfTheUnseen_Moving;

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        effect.GetComponent<EffectComponent>().RemainingTurns == 1 ? base.CreateHandleTriggerAbilitiesInternal(entities, effect, triggerType) : null;
}

public sealed class FearOfTheUnseen_MovingEffect() : MovingEffect(ActiveAbilityType.FearOfTheUnseen);

public sealed class TeleportStrike_TeleportingInEffect() : ATeleportingEffect(TriggeredAbilityType.TeleportStrike)
{
    protected override EffectType? GetMovingEffectType() => EffectType.TeleportStrike_Moving;
}

public sealed class TeleportStrike_MovingEffect() : MovingEffect(TriggeredAbilityType.TeleportStrike);

public sealed class FlarretsStrike_TeleportingInEffect() : ATeleportingEffect(TriggeredAbilityType.FlarretsStrike)
{
    protected override EffectType? GetMovingEffectType() => null;
}

/// <summary>After each attack that it makes or suffers, the unit steps to a safer place.</summary>
public sealed class BattleFocusEffect() : BaseEffect(TriggeredAbilityType.BattleFocus)
{
    protected override AbilityTrigger ReactsWhen =>
        DSL.On(EventTriggerType.UnitAbility) & DSL.AbilityHasAttackType(DSL.CurrentAbility, AbilityAttackType.DirectTargetAttack) &
        (DSL.OwnerIsTarget | DSL.OwnerIsCaster) & !DSL.IsMoving(DSL.Owner) & DSL.CanMove(DSL.Owner);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) => DSL.If(
        DSL.IsAlive(DSL.Owner),
        DSL.MoveUnit(
            DSL.Owner, DSL.PickRandomly(DSL.SafestTiles(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Owner)), DSL.Owner), 1), new() { SetMoved = DSL.False }));
}

/// <summary>The unit gets further where that takes it, by the shortest way, next to an enemy that it was not next to before.</summary>
public sealed class AdrenalGlandsEffect() : BaseEffect(TriggeredAbilityType.AdrenalGlands)
{
    protected override EffectRangeBonus? CreateRangeBonusForMovement(AbilityState abilityState, IEntity owner, IEntity effect) => new()
    {
        ExtraRange = Config.GetNumberConstant(Const.extraMovement),
        ExtraRangeCondition = tile => IsValidExtraMove(owner, tile),
    };

    private bool IsValidExtraMove(IEntity owner, IEntity movementEndTile)
    {
        var player = owner.GetCurrentOwnerEntityId();
        var enemiesNow = Query.GetAdjacentEnemies(owner, player);
        foreach (var enemy in Query.GetAdjacentEnemies(movementEndTile, player))
            if (!enemiesNow.Contains(enemy) && IsNearestTileToMoveToMeleeWithEnemy(owner, enemy, movementEndTile))
                return true;
        return false;
    }

    private bool IsNearestTileToMoveToMeleeWithEnemy(IEntity owner, IEntity enemy, IEntity tile)
    {
        if (Query.GetPathTo(owner, tile) is not { Count: > 0 } path) return false;
        foreach (var other in Query.GetAdjacentTiles(enemy))
            if (!other.Equals(tile) && other.IsFreeTile(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false) &&
                Query.GetPathTo(owner, other) is { Count: > 0 } otherPath && otherPath.Count < path.Count)
                return false;
        return true;
    }
}

/// <summary>The unit moves further.</summary>
public sealed class CursedPlagueBell_ExtraMoveEffect() : BaseEffect(TriggeredAbilityType.CursedPlagueBell)
{
    public int GetExtraMovementAmount() => Config.GetNumberConstant(Const.extraMovement);

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        ChangeStat(target, effect, new(StatType.Movement, StatPart.Modification), GetExtraMovementAmount(), selectionType: UnitSelectionType.OnlyAlive);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        ChangeStat(target, effect, new(StatType.Movement, StatPart.ResetModification), 0, selectionType: UnitSelectionType.OnlyAlive);
}

/// <summary>Enemies are warned that the units will get further next turn.</summary>
public sealed class CursedPlagueBell_DangerZoneEffect() : BaseEffect(TriggeredAbilityType.CursedPlagueBell)
{
    private AbilityTrigger OwnerIsActor => field ??= DSL.OwnerIsActor;

    protected override TargetsSelector Targets => CursedPlagueBellMovementAbility.GetTargetsSelector(DSL, isDangerZone: true);

    public int GetExtraMovementAmount() => Config.GetNumberConstant(Const.extraMovement);

    protected override EffectRangeBonus? CreateRangeBonusForDangerZone(AbilityState abilityState, IEntity owner, IEntity effect) =>
        new() { Trigger = OwnerIsActor, ExtraRange = GetExtraMovementAmount() };
}

/// <summary>While there are thessiks to hunt. Whoever adds it says how far.</summary>
public sealed class DestroyTheWitch_ExtraMoveEffect() : StaticStatModifierEffect(TriggeredAbilityType.DestroyTheWitch)
{
    protected override AbilityTrigger ActiveWhen => DestroyTheWitch_ExtraDamageEffect.AreThereThessiks(DSL);
}

public sealed class FloatingDeath_ExtraMovementEffect() : StaticStatModifierEffect(TriggeredAbilityType.FloatingDeath);
