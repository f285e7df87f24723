namespace KalnBattle;

// What is left of the owner harms others.

/// <summary>Blows up under the unit that steps on it.</summary>
public sealed class DetonationAbility() : SteppedOnAbility(evenIfOverkilled: true)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAbilityDamage(
        DSL.Owner, DSL.Killer(DSL.Owner), MinMaxDamage(abilityState), DSL.DamageProfileFromConfig(Config), Constant(Const.nrOfHits), AbilityType);
}

/// <summary>Strikes all around. Those who die of it are the killer's.</summary>
public abstract class BlastAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AbilityAreaDamage(
        DSL.Owner, DSL.AdjacentTiles(DSL.Owner), MinMaxDamage(abilityState), AbilityType,
        new AbilityDamageBehaviourOptions { DamageProfile = DSL.DamageProfileFromConfig(Config), Hits = Constant(Const.nrOfHits), OverrideKiller = DSL.Actor });
}

/// <summary>Whatever it dies of.</summary>
public sealed class ExplosiveAbility : BlastAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: true) & DSL.OwnerIsTarget;
}

/// <summary>Only if it is overkilled.</summary>
public sealed class VolatileAbility : BlastAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.TargetIsOverkilled() & DSL.OwnerIsTarget;
}
