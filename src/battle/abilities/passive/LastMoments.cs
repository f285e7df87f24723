namespace KalnBattle;

// What dying units still do, who returns from the dead, and what kills bring.

/// <summary>The owner attacks once more before it dies, unless it was blown to pieces.</summary>
public sealed class FinalJusticeAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;
    public override AbilityPriority Priority => AbilityPriority.First;

    public static AbilityTrigger Trigger(DSLFactory dsl) => dsl.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & dsl.OwnerIsTarget;

    protected override IAbilityTrigger CreateTrigger() => Trigger(DSL);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var wasOverkilled = DSL.HasFlag(DSL.Owner, UnitFlag.Overkilled);
        var targets = DSL.Cache(
            DSL.SortUnitsByDamageUtility(
                DSL.ValidNormalAttackTargets(DSL.Caster, DSL.CasterTile), DSL.Caster, DSL.UnitNormalAttackType(DSL.Caster),
                new UtilityDefinition(UtilityType.Damage), DSL.NormalAttackDamage(DSL.Caster), UnitSelectionType.Any),
            matchAbilityEntities: false);
        var canAct = DSL.AmountIsGreaterThanZero(targets) & !wasOverkilled;
        return DSL.Inform(new OrderedDictionary<TagKey, IAmountFormula>
            {
                { TagKey.IsActingBeforeDeath, DSL.TriggerBoolNumber(canAct) }, { TagKey.Attack_WasOverkill, DSL.TriggerBoolNumber(wasOverkilled) },
            })
            & DSL.If(
                canAct,
                DSL.UseActiveAbility(
                    DSL.Owner, DSL.First(targets, 1), DSL.UnitNormalAttackType(DSL.Owner), AbilityType, AbilityType,
                    new() { SkipEndTurnFlag = true, SkipAliveCheck = true }));
    }
}

/// <summary>Each kill of an enemy makes the owner stronger, that of a hero faster as well.</summary>
public sealed class HeadClaimerAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.OwnerIsActor & !DSL.AreFriends(DSL.Target, DSL.Owner)
        & !DSL.TriggeringAbilityIs(TriggeredAbilityType.ItsGonnaBlow);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffectToOwner(EffectType.HeadClaimer_ExtraDamage, StatType.Attack, Variable(Var.extraDmg, abilityState))
        & DSL.If(
            DSL.IsHero(DSL.Target),
            DSL.AddStaticStatModifierEffectToOwner(EffectType.HeadClaimer_ExtraHits, StatType.ExtraHits, Constant(Const.extraHit)));
}

/// <summary>Another one like the owner rises where a living victim fell.</summary>
public sealed class CursedOfTheWalkingRotAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PostUnitKill) & DSL.OwnerIsActor & DSL.IsDead(DSL.Target) & !DSL.TriggeringAbilityIs(TriggeredAbilityType.ItsGonnaBlow)
        & DSL.IsCanAddUnit(DSL.MainTileOfUnits(DSL.Target)) & !DSL.IsObjectOrSteppable(DSL.Target) & !DSL.HasTrait(DSL.Target, UnitTrait.Mechanical);

    protected override IAbilityBehaviour CreateBehaviour(AbilityEntities entities, AbilityState abilityState, EventTriggerType triggerType)
    {
        return DSL.Spawn(DSL.Owner, DSL.MainTileOfUnits(DSL.Target), DSL.UnitIdFromUnit(DSL.Owner), new()
        {
            OverrideStats = [Like(StatType.Health), Like(StatType.FixedArmor), Like(StatType.Attack)],
            OverrideType = UnitOverrideType.Summon,
            EndUnitsTurn = true,
        });

        StatModifier Like(StatType stat) => new(stat, StatPart.Initial, entities.Owner.GetStat(stat, StatPart.Initial));
    }
}

/// <summary>Something comes out of the owner's victims.</summary>
public sealed class PossessionAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PostUnitKill) & DSL.OwnerIsActor & DSL.AreEnemies(DSL.Target, DSL.Owner) & !DSL.IsObjectOrSteppable(DSL.Target)
        & !DSL.TriggeringAbilityIs(TriggeredAbilityType.ItsGonnaBlow);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        DSL.Owner, DSL.PickRandomly(DSL.FreeTilesOrAdjacentFreeTiles(DSL.Tiles(DSL.Target)), 1), Config.GetStringConstant(Const.unitId),
        SummonOptions(abilityState));
}

/// <summary>The owner may get up again while another one of its kind is there.</summary>
public sealed class RebuildingProtocolsAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnPreDeath(triggerOnOverkill: false, triggerOnSteppable: false) & DSL.OwnerIsTarget
        & DSL.AmountIsGreaterThanZero(DSL.Friends(DSL.Target, DSL.UnitsWithSameVisualId(DSL.Target)));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var health = DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Initial, selectionType: UnitSelectionType.Any);
        return DSL.Maybe(
            DSL.Revive(DSL.Owner, DSL.Target, DSL.PercentageOf(health, Constant(Const.hpPct)), HealType.Mechanical, AbilityType),
            IsForced() ? DSL.OneHundred : Constant(Const.chance));
    }

    /// <summary>So many times as a tutorial wants, it is certain. That is set in the configuration of the battle, not in the ability's copy.</summary>
    private bool IsForced()
    {
        var config = Query.GetAbilityConfig(AbilityType);
        if (config.GetTutorialAbilityValue(TutorialAbilityBehaviour.ForceRebuildingProtocols) <= 0) return false;
        config.DecreaseTutorialAbilityValue(TutorialAbilityBehaviour.ForceRebuildingProtocols);
        return true;
    }
}

/// <summary>Friends beside the owner may survive their death, once.</summary>
public sealed class SynapticImperativeAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnPreDeath(triggerOnOverkill: false, triggerOnSteppable: false) & DSL.AreFriends(DSL.Target, DSL.Owner) & DSL.OwnerIsAlive()
        & DSL.IsAdjacent(DSL.Owner, DSL.Target, UnitSelectionType.OnlyTargetable) & !DSL.HasEffect(DSL.Target, EffectType.SynapticImperative_RevivedEffect);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var health = DSL.StatAmount(DSL.Target, StatType.Health, StatPart.Initial, selectionType: UnitSelectionType.Any);
        return DSL.Maybe(
            DSL.Revive(DSL.Owner, DSL.Target, DSL.Min(Variable(Var.hp, abilityState), health), HealType.NonMechanical, AbilityType)
            & DSL.AddEffect(EffectType.SynapticImperative_RevivedEffect, AbilityStateReference, DSL.Target, turns: 1),
            Constant(Const.chance));
    }
}
