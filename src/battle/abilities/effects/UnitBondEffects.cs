namespace KalnBattle;

// What ties one unit to another for better or worse.

/// <summary>The owner fights for the bonded unit, and so does whoever joins the battle through the owner.</summary>
public sealed class AttemptedPossession_PossessedEffect() : ABondEffect(ActiveAbilityType.AttemptedPossession)
{
    /// <summary>The unit is given back before it goes.</summary>
    public override KillUnitStep RemoveOnDeathStep => KillUnitStep.PreUnitRemove;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        if (State.Get(BondedEntityId(effect)) is { } possessor) OperationProcessor.ChangeUnitOwner(target, possessor);
    }

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => OperationProcessor.ResetUnitOwner(target);

    public override List<ITriggeredAbility> CreateHandleTriggerAbilities(AbilityEntities entities, IEntity effect, EventTriggerType triggerType)
    {
        if (triggerType != EventTriggerType.UnitAdded) return base.CreateHandleTriggerAbilities(entities, effect, triggerType);
        var possessor = BondedEntitySelector(effect);
        return React(
            DSL.AreEqual(DSL.Parent(DSL.Actor), DSL.Owner),
            DSL.AddBondEffect(
                EffectType.AttemptedPossession_Possessed, DSL.Direct(GetAbilityStateReference(effect)), possessor, DSL.Actor, possessor, DSL.One));
    }
}

/// <summary>What the unit behind the effect could no longer suffer, because it was dead, strikes the owner next.</summary>
public sealed class HazeOfCorruption_DamageTransferEffect() : ABondEffect(TriggeredAbilityType.HazeOfCorruption)
{
    public override int Priority => -1000;
    protected override bool CanTargetSteppables => true;

    // The owner may die of it in turn, and hand on what is left.
    protected override AbilityTrigger ReactsWhen =>
        DSL.IsAlive(BondedEntity) & DSL.AreEqual(DSL.Target, SourceUnit)
        & (DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false)
            & (DSL.TriggeringEffectIs(EffectType.HazeOfCorruption_DamageTransfer) | DSL.AreEqual(DSL.Actor, BondedEntity))
            | DSL.On(EventTriggerType.UnitRevived));

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities)
    {
        var attacker = BondedEntitySelector(effect);
        var steps = GetRemoveEffectBehaviour(effect);
        foreach (var (damage, _, _) in entities.Target.GetComponent<UnitComponent>().LeftOverDamage)
            steps += DSL.AttackDamage(
                attacker, DSL.Owner, DSL.Direct(damage.HealthDamage), DSL.Direct(damage.DamageProfile), DSL.One, EffectType.HazeOfCorruption_DamageTransfer);
        return DSL.Attack(attacker, DSL.Owner, steps);
    }
}

/// <summary>The death of the owner, an illusion, hurts the bonded unit.</summary>
public sealed class IllusionsOfZavrith_SourceTakeDamageEffect() : ABondEffect(TriggeredAbilityType.IllusionsOfZavrith)
{
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.PreUnitDeath_2, ownerNeedsToBeAlive: false) & DSL.OwnerIsTarget;

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.DirectDamage(DSL.Caster, BondedEntitySelector(effect), Variable(Var.hp), TriggeredAbilityType.IllusionsOfZavrith) + GetRemoveEffectBehaviour(effect);
}

/// <summary>Psychic attacks of the bonded unit hurt more with each such attack, and each time that the owner is pinned.</summary>
public sealed class NeuroparasiteEffect() : ABondEffect(TriggeredAbilityType.Neuroparasite, UnitEffectType.Negative)
{
    protected override EffectBonus? CreateEffectDamageMalusForDefense(AbilityState abilityState, IEntity effect) => EffectBonus.ForAddition(
        DSL.OwnerIsTarget & DSL.AreEqual(DSL.Actor, BondedEntity) & DSL.DamageProfileIs(DamageProfileType.Psychic),
        DSL.Multiply(DSL.Direct(Config.GetVariableForLevel(Var.extraDmg, abilityState)), DSL.EffectLevel(DSL.Effect)), DSL.Effect, SourceAbility);

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.PreEffectAdded => React(DSL.OwnerIsTarget & DSL.TriggeringEffectIs(EffectType.Pinned), Grow(effect)),
            EventTriggerType.Attack => React(DSL.OwnerIsTarget & DSL.CurrentAttackDamageProfilesContain(DamageProfileType.Psychic), Grow(effect)),
            _ => base.CreateHandleTriggerAbilitiesInternal(entities, effect, triggerType),
        };

    private AbilityBehaviour Grow(IEntity effect) => DSL.IncreaseEffectLevel(DSL.Entity(effect), max: Variable(Var.buffMaxLevel));
}

/// <summary>On the tile that the bonded unit has left: protects the unit until somebody steps there.</summary>
public sealed class PhantasmEffect() : ABondEffect(TriggeredAbilityType.Phantasm)
{
    protected override EffectBonus? CreateEffectDamageMalusForDefense(AbilityState abilityState, IEntity effect) =>
        EffectBonus.ForPercentDecrease(DSL.AreEqual(DSL.Target, BondedEntity), Variable(Var.dmgReductionPct), null, SourceAbility);

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType is EventTriggerType.UnitAdded or EventTriggerType.UnitPositionChanged_2
            ? React(DSL.OwnerIsTargetTile, GetRemoveEffectBehaviour(effect))
            : null;
}

/// <summary>A ward next to its summoner.</summary>
public sealed class LifewardsBondEffect() : ABondEffect(TriggeredAbilityType.Lifewards)
{
    protected override AbilityTrigger ActiveWhen => DSL.IsAdjacent(DSL.Owner, DSL.Parent(DSL.Owner));
}

/// <summary>Until the attack is over, the ward takes the damage in the place of its summoner, even when it has died of it.</summary>
public sealed class LifewardsProtectingEffect() : BaseEffect(TriggeredAbilityType.Lifewards)
{
    protected override AbilityTrigger EndsWhen => DSL.On(EventTriggerType.Attack, ownerNeedsToBeAlive: false);
}

/// <summary>On a unit that taunts the bonded one, as long as it does.</summary>
public sealed class MindControl_TaunterEffect : ABondEffect
{
    protected override int? Range => 1;

    protected override AbilityTrigger ActiveWhen
    {
        get
        {
            var taunt = DSL.EffectFromOwner(BondedEntity, EffectType.Taunted_OnlySpecificTargets);
            return DSL.HasEffect(BondedEntity, EffectType.Taunted_OnlySpecificTargets) & DSL.AreEqual(DSL.BondedEntityFromEffect(taunt), DSL.Owner);
        }
    }
}
