/*
 * Builds the behaviours that give a unit its lasting effects, stat modifiers or active abilities.
 * Each class overrides CreateBehaviour and composes DSL calls into one behaviour with & or +; what
 * the effects then do is decided where their EffectType is handled, not here. InitGrant supplies
 * the trigger for the classes based on it, while HypermorphAbility defines its own because it must
 * run again later. Amounts come from Constant or from Variable, which also takes the ability's
 * state; modifiers called dynamic get no amount here.
 */
namespace KalnBattle;

// Abilities that set their owner up at the start, and do no more.

/// <summary>Keeps the dust on whoever started.</summary>
public sealed class AllIsDustAbility : InitGrant
{
    /// <summary>
    /// The effect goes to the caster of the event, not to the owner as with AddToOwner.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.AllIsDust, AbilityStateReference, DSL.Caster);
}

public sealed class BeastRucklaAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // A percentage of the maximum health, not the current one, so wounds do not lower it: with
        // a maximum of 200 and a percentage of 25, the block damage is 50.
        var blockDamage = DSL.PercentageOf(DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Maximum), Constant(Const.blockDmgPct));
        return AddToOwner(EffectType.BeastRuckla_ExtraDmg)
            & DSL.AddExtraBlockEffectToOwner(EffectType.BeastRuckla_ExtraBlock, Constant(Const.blockChance), blockDamage);
    }
}

public sealed class ConcealAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.Concealed) & AddToOwner(EffectType.Concealed_Camouflage);
}

public sealed class DestroyTheWitchAbility : InitGrant
{
    /// <summary>
    /// The movement bonus is a stat modifier with its amount given here, whereas the damage effect
    /// carries no amount and must find it by itself.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(EffectType.DestroyTheWitch_ExtraMove, StatType.Movement, Constant(Const.extraMovement))
        & AddToOwner(EffectType.DestroyTheWitch_ExtraDamage);
}

public sealed class EnmityForTheUnworthyAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.EnmityForTheUnworthy_ExtraDamage) + AddToOwner(EffectType.EnmityForTheUnworthy_ExtraDamagePct);
}

public sealed class FearedInterrogatorAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.FearedInterrogator_Owner) & AddToOwner(EffectType.FearedInterrogator_Target);
}

/// <summary>Another way to repair.</summary>
public sealed class GalvanicFieldAbility : InitGrant
{
    /// <summary>
    /// A swap: without the removal the owner would have both the ordinary repair and the new one.
    /// The new ability is tied to this ability's state.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveActiveAbility(DSL.Owner, ActiveAbilityType.Repair) & DSL.AddActiveAbility(DSL.Owner, ActiveAbilityType.Repair_GalvanicField, abilityState);
}

public sealed class HuntersBeyondDeathAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.HuntersBeyondDeath) + AddToOwner(EffectType.HuntersBeyondDeath_ExtraDamage)
        + AddToOwner(EffectType.HuntersBeyondDeathThessikSuppression);
}

/// <summary>The effect depends on the owner's health, so it comes anew whenever that changes.</summary>
public sealed class HypermorphAbility : BaseTriggeredAbility
{
    /// <summary>
    /// &amp; binds more tightly than |, so this reads as the owner's start, or a health change
    /// whose target is the owner. Without the last condition, health changes of other units would
    /// also renew the effect.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.OnOwnerAbilityInit | DSL.On(EventTriggerType.HealthChanged) & DSL.OwnerIsTarget;

    /// <summary>
    /// The old effect is removed before the new one is added, so repeated health changes do not
    /// pile up modifiers. Keep this order, since the other way round the fresh effect would be
    /// removed too.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveEffect(DSL.Owner, EffectType.Hypermorph) + DSL.AddDynamicStatModifierEffectToOwner(EffectType.Hypermorph, StatType.Attack);
}

public sealed class InescapableAccuracyAbility : InitGrant
{
    /// <summary>
    /// Both amounts are variables read through the ability's state, so they can differ between
    /// instances of the ability, unlike the constants used elsewhere.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(
            EffectType.InescapableAccuracy_extraCritDmg, StatType.CriticalDamage, Variable(Var.extraCritDmg, abilityState))
        + DSL.AddStaticStatModifierEffectToOwner(
            EffectType.InescapableAccuracy_extraCritChance, StatType.CriticalChance, Variable(Var.extraCritChance, abilityState))
        + AddToOwner(EffectType.InescapableAccuracy_overrideHits);
}

public sealed class BodjitForceFieldAbility : InitGrant
{
    /// <summary>
    /// No amount is passed, so the armour value has to be worked out for the effect type when the
    /// stat is needed.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddDynamicStatModifierEffectToOwner(EffectType.BodjitForceField, StatType.FixedArmor);
}

public sealed class LegendaryCommanderAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.LegendaryCommander_ExtraDamage) & AddToOwner(EffectType.LegendaryCommander_ExtraHits);
}

public sealed class LionHelmAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.LionHelm_ExtraDmg)
        + DSL.AddDynamicStatModifierEffectToOwner(EffectType.LionHelm_ExtraBlockChance, StatType.BlockChance)
        + DSL.AddDynamicStatModifierEffectToOwner(EffectType.LionHelm_ExtraBlockDamage, StatType.BlockDamage);
}

public sealed class LordOfTheHostAbility : InitGrant
{
    /// <summary>
    /// The extra hit is added to the melee hits only, through a static modifier with a constant
    /// amount.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.LordOfTheHost_ExtraDamage)
        + DSL.AddStaticStatModifierEffectToOwner(EffectType.LordOfTheHost_ExtraHit, StatType.ExtraHitsMelee, Constant(Const.extraHit));
}

public sealed class PathOfCommandAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddDynamicStatModifierEffectToOwner(EffectType.PathOfCommand_ExtraCrit, StatType.CriticalChance)
        & DSL.AddDynamicStatModifierEffectToOwner(EffectType.PathOfCommand_ExtraDmg, StatType.Attack);
}

/// <summary>The full health effect fires the key by name, which is not meant for this part.</summary>
public sealed class PowerTrip_InitAbility : InitGrant
{
    /// <summary>
    /// A Custom trigger yields a behaviour that does nothing, so that firing the key later does not
    /// add the two effects a second time. Any other trigger type adds both.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.Custom
            ? DSL.Nothing()
            : AddToOwner(EffectType.PowerTrip_IgnoreArmor) & AddToOwner(EffectType.PowerTrip_FullHealth);
}

public sealed class PsychicStalk_ExtraAttackDamageAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        AddToOwner(EffectType.PsychicStalk_ExtraAttackDamage) + AddToOwner(EffectType.PsychicStalk_VisualEffect);
}
