/*
 * Joins two triggers to one behaviour, which gives the same shield in both cases and uses the
 * event type only to pick the visual effect.
 */
namespace KalnBattle;

/// <summary>Shields the owner and adjacent friends of chaos when it kills in melee, or when it teleports in.</summary>
public sealed class WrathfulDevotionAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The selector returns the victim if it died in melee, so a melee kill counts 1 and passes, a
    /// ranged kill 0. The empty list means that no source of death is left out.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.UnitDeath) & DSL.OwnerIsActor & DSL.AmountIsGreaterThanZero(DSL.WasKilledInMelee(DSL.Target, [])))
        | (DSL.On(EventTriggerType.UnitBecameTargetable) & DSL.OwnerIsTarget & DSL.CurrentAbilityIs(EffectType.TeleportStrike_TeleportingIn));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // The chaos trait is asked of the friends only; the owner is in the group without it.
        var group = DSL.Owner + DSL.UnitsWithTrait(DSL.AdjacentFriends(DSL.Owner, unique: true), UnitTrait.Chaos);
        var visual = triggerType == EventTriggerType.UnitBecameTargetable
            ? EffectType.WrathfulDevotionTeleported_Visual
            : EffectType.WrathfulDevotionKilled_Visual;
        return DSL.CreateShield(group, Variable(Var.shieldHp, abilityState), friendly: true, DSL.TurnsFromRounds(1), AbilityType, combineAmount: true)
            + DSL.Foreach(group, unit => DSL.If(!DSL.HasEffect(unit, visual), DSL.AddEffect(visual, AbilityStateReference, group, turns: 1)));
    }
}
