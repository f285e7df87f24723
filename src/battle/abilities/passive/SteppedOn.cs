namespace KalnBattle;

// Things that units step on: crates, blossoms, mines.

/// <summary>Runs when a unit has stepped on the owner, which is the end of it.</summary>
public abstract class SteppedOnAbility(bool evenIfOverkilled = false) : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnPreDeath(evenIfOverkilled, triggerOnSteppable: true) & DSL.OwnerIsTarget & DSL.HasDeathReason(DSL.Owner, DamageReason.Steppable) & Condition;

    /// <summary>What else must hold. The one who steps is the actor.</summary>
    protected virtual AbilityTrigger Condition => DSL.Yes;
}

public sealed class LifeblossomSacrificeAbility_Heal : SteppedOnAbility
{
    /// <summary>Whether it does the acting unit good.</summary>
    public static AbilityTrigger UnitIsAffected(DSLFactory dsl) => dsl.AreFriends(dsl.Actor, dsl.Owner) | dsl.HasAffinity(dsl.Actor, UnitAffinity.Green);

    protected override AbilityTrigger Condition => UnitIsAffected(DSL);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Heal(DSL.Owner, DSL.Actor, Variable(Var.hpToHeal, abilityState), new() { AllowDeadHealer = true });
}

public sealed class LifeblossomSacrificeAbility_Damage : SteppedOnAbility
{
    protected override AbilityTrigger Condition => !LifeblossomSacrificeAbility_Heal.UnitIsAffected(DSL);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Owner, DSL.Actor, DmgDamage(abilityState), AbilityType);
}

public sealed class SupplyCrateAbility : SteppedOnAbility
{
    protected override AbilityTrigger Condition => !DSL.HasTrait(DSL.Actor, UnitTrait.Steppable);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        IAmountFormula health = Variable(Var.hp, abilityState), armor = Variable(Var.armor, abilityState);
        return DSL.AddStaticStatModifierEffect(DSL.Actor, EffectType.SupplyCrate_ExtraDmg, StatType.Attack, Variable(Var.dmg, abilityState))
            & DSL.AddStaticStatModifierEffect(DSL.Actor, EffectType.SupplyCrate_ExtraArmor, StatType.Armor, armor)
            & DSL.AddStaticStatModifierEffect(DSL.Actor, EffectType.SupplyCrate_ExtraHp, StatType.Health, health)
            & DSL.ChangeStat(DSL.Actor, new(StatType.Health, StatPart.Current), ChangeStatMode.Add, health)
            & DSL.RestoreArmor(DSL.Actor, armor);
    }
}

/// <summary>Summons suffer twice as much.</summary>
public sealed class LandMineAbility : SteppedOnAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var (killer, damage) = (DSL.Killer(DSL.Owner), DmgDamage(abilityState));
        return DSL.AttackWithAbilityDamage(
            DSL.Owner, killer, DSL.ConditionalAmount(DSL.HasTrait(killer, UnitTrait.Summon), DSL.Double(damage), damage), AbilityType, DamageType.Physical);
    }
}

public sealed class SpikyStingAbility() : SteppedOnAbility(evenIfOverkilled: true)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Owner, DSL.Killer(DSL.Owner), DmgDamage(abilityState), AbilityType);
}
