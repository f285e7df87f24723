/*
 * Covers three sides of one ability: extra melee hits with their own damage, the unit's return to
 * the board, and the moving effect that the return names in GetMovingEffectType.
 */
namespace KalnBattle;

public sealed class FearOfTheUnseen_ExtraDamageEffect() : AddedHitsEffect(ActiveAbilityType.FearOfTheUnseen)
{
    protected override EffectAdditionalHits? AddedHits => Hits(
        OwnerAttacksInMelee, Variable(Var.minDmg), Variable(Var.maxDmg), Config.GetDamageProfile(), Constant(Const.nrOfHits), forceOverkill: true);
}

/// <summary>The unit can return to the board only in the last turn of the effect.</summary>
public sealed class FearOfTheUnseen_TeleportingInEffect() : ATeleportingEffect(ActiveAbilityType.FearOfTheUnseen)
{
    protected override EffectType? GetMovingEffectType() => EffectType.FearOfTheUnseen_Moving;

    /// <summary>
    /// A null result means that no ability reacts, so the base class gets to handle triggers only
    /// while RemainingTurns is exactly 1. With 3 or 2 turns left, each trigger is passed over.
    /// </summary>
    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        effect.GetComponent<EffectComponent>().RemainingTurns == 1 ? base.CreateHandleTriggerAbilitiesInternal(entities, effect, triggerType) : null;
}

public sealed class FearOfTheUnseen_MovingEffect() : MovingEffect(ActiveAbilityType.FearOfTheUnseen);
