/*
 * Watches marked tiles and shoots when a unit that is no friend starts or ends a move there.
 * Before the move the trigger checks the mark; after the move the behaviour does. A persistent
 * flag, stored for the moving unit, links the two events. The crit ability ends the watch by
 * removing the owner's effect and the marks.
 */
namespace KalnBattle;

// Fires at the tiles that the active ability has marked.

/// <summary>Fires when an enemy's move starts or ends on a marked tile, once for each move.</summary>
public sealed class GunnersKillOnSight_AttackAbility : BaseTriggeredAbility
{
    private const string AlreadyFiredKey = "GunnersKillOnSight_AlreadyFired";

    private static readonly EffectType[] _mark = [EffectType.GunnersKillOnSight_MarkedTile];

    private AbilityTrigger IsOnMark =>
        !DSL.AreFriends(DSL.Owner, DSL.Target)
        & DSL.HasEffect(DSL.Tiles(DSL.Units(DSL.Actor, unique: true, UnitSelectionType.OnlyTargetable)), EffectType.GunnersKillOnSight_MarkedTile)
        & !DSL.HasEffect(DSL.Target, EffectType.Infiltrate);

    /// <summary>
    /// The &amp; binds tighter than the |, so IsOnMark filters only PreUnitMove. UnitAfterMove must
    /// pass without it, because its behaviour also resets the flag.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.UnitAfterMove) | DSL.On(EventTriggerType.PreUnitMove) & IsOnMark;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // The shots go to all marked tiles, not just to those under the moving unit.
        var fire = DSL.AttackWithAttackDamage(
            DSL.Owner, DSL.EntitiesWithEffects(DSL.AllTiles(), _mark), MinMaxDamage(abilityState), GetDamageProfile(), GetHits(), AbilityType);
        // A unit that goes from one mark to another is fired at on leaving, which sets its flag to
        // 1; on arrival the flag blocks a second volley and then returns to 0. The reset must come
        // after the check.
        return triggerType switch
        {
            EventTriggerType.PreUnitMove => fire & SetAlreadyFired(DSL.One),
            EventTriggerType.UnitAfterMove => DSL.If(IsOnMark & !HasAlreadyFired, fire) & SetAlreadyFired(DSL.Zero),
            _ => DSL.Nothing(),
        };
    }

    private AbilityTrigger HasAlreadyFired => DSL.IsPersistentData(ActiveAbilityType.GunnersKillOnSight, DSL.Actor, DSL.Get(AlreadyFiredKey));

    private AbilityBehaviour SetAlreadyFired(IAmountFormula value) =>
        DSL.SetPersistentData(ActiveAbilityType.GunnersKillOnSight, DSL.Actor, AlreadyFiredKey, value);
}

/// <summary>Ends the watch after a certain number of critical hits.</summary>
public sealed class GunnersKillOnSight_CritAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The limit is read from the attack ability's configuration, and the count covers the critical
    /// hits on this target in the current turn, not in the whole watch.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.AttackDamageAttack) & DSL.HasEffect(DSL.Owner, EffectType.GunnersKillOnSight)
        & DSL.AmountIsEqualOrGreater(
            DSL.TimesReceivedAttackedThisTurn(DSL.Target, onlyCrit: true),
            DSL.ConfigVar(TriggeredAbilityType.GunnersKillOnSight_Attack, DSL.Owner, Var.nrOfCrits));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveEffect(DSL.Owner, EffectType.GunnersKillOnSight) & DSL.RemoveEffect(DSL.AllTiles(), EffectType.GunnersKillOnSight_MarkedTile);
}
