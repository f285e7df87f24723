namespace KalnBattle;

// Effects that change what units can do, or only tell others something about them.

/// <summary>A machine that can do no more than its first ability and its regular attack.</summary>
public sealed class DamagedEffect : BaseEffect
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        target.GetComponent<UnitFlagsComponent>().Add(UnitFlag.DamagedMachine);
        Block(owner, target, effect, isBlocked: true);
    }

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect)
    {
        target.GetComponent<UnitFlagsComponent>().Remove(UnitFlag.DamagedMachine);
        Block(owner, target, effect, isBlocked: false);
    }

    private void Block(IEntity owner, IEntity target, IEntity effect, bool isBlocked) =>
        OperationProcessor.UpdateActiveAbilityBlocker(owner, target, effect, isBlocked, includeNormalAttack: false, includeMachinePrimaryAbility: false);
}

/// <summary>Friends of the faction near the owner do not tire.</summary>
public sealed class ConcealedEffect() : BaseEffect(TriggeredAbilityType.Conceal)
{
    protected override TargetsSelector Targets => Concealed(DSL, Constant(Const.range));
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => AddSubEffect(effect, target, EffectType.IgnoreBattleFatigue);

    internal static TargetsSelector Concealed(DSLFactory dsl, IAmountFormula range) =>
        dsl.UnitsFromFaction(dsl.SurroundingUnits(dsl.Owner, range, unique: true, includeCenter: false), UnitFaction.Sylvarin);
}

/// <summary>They are hard to hit, too.</summary>
public sealed class Concealed_CamouflageEffect() : BaseEffect(TriggeredAbilityType.Conceal)
{
    protected override TargetsSelector Targets => ConcealedEffect.Concealed(DSL, Constant(Const.range));
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => AddSubEffect(effect, target, EffectType.Camouflage_HitReduction);
}

/// <summary>Some of the owner's friends do not tire either.</summary>
public sealed class DovozHound_IgnoreBattleFatigueEffect() : BaseEffect(TriggeredAbilityType.DovozHound, UnitEffectType.Positive)
{
    protected override TargetsSelector Targets => DSL.UnitsWithTriggeredAbility(
        DSL.UnitsWithId(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()) - DSL.Owner, Config.GetStringConstant(Const.unitId)), TriggeredAbilityType.BattleFatigue);

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => AddSubEffect(effect, target, EffectType.IgnoreBattleFatigue);
}

/// <summary>Warns of bombs, which fall on its owner when it ends.</summary>
public sealed class EnvEndBombardment_IncomingEffect : BaseEffect
{
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => ExecuteBehaviour(
        DSL.AddEffect(EffectType.EnvEndBombardment, DSL.Direct(GetAbilityStateReference(effect)), GetSourceUnitSelector(effect), DSL.Owner),
        new AbilityEntities(owner: owner));
}

/// <summary>Lets its owner creep past those who are on the watch.</summary>
public sealed class Infiltrate_UnitEffect() : BaseEffect((AbilityOrEffect)EffectType.Infiltrate_UnitEffect, UnitEffectType.Positive)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        AddSubEffectWithSameTurns(effect, owner, EffectType.Infiltrate);
}

public sealed class Infiltrate_Effect() : NoneEffect(EffectType.Infiltrate);

/// <summary>Nobody can aim at a unit that has just come, until it acts or the phase is over.</summary>
public sealed class JustSummonedEffect : UntargetableEffect
{
    protected override bool CanTargetSteppables => true;

    protected override AbilityTrigger EndsWhen =>
        DSL.On(EventTriggerType.PhaseEnd, ownerNeedsToBeAlive: false)
        | (DSL.On(EventTriggerType.PreUnitMove) | DSL.On(EventTriggerType.PreUnitAbility)) & DSL.OwnerIsActor;
}

/// <summary>Keeps a unit that must attack somebody, and can from where it stands, in its place.</summary>
public sealed class InstinctiveBehaviourBlockMovementEffect() : BlockUnitMovementEffect(TriggeredAbilityType.InstinctiveBehaviour)
{
    protected override AbilityTrigger ActiveWhen
    {
        get
        {
            var forced = DSL.ForcedAttackTargets(DSL.Owner);
            return DSL.IsOwnersTurn() & DSL.IsWalkable(DSL.Tiles(DSL.Owner)) & DSL.AmountIsGreaterThanZero(forced)
                & DSL.Any(forced, DSL.IsInAttackOrAbilityRange(DSL.Owner, DSL.ActiveTarget));
        }
    }
}

// Marks

public sealed class BlackRage_AutomaticUnitEffect() : NoneEffect(ActiveAbilityType.BlackRage);

public sealed class EarlyWarningOverride_VisualEffect() : NoneEffect(ActiveAbilityType.EarlyWarningOverride);

public sealed class EnvAttemptsDebuffEffect() : NoneEffect(TriggeredAbilityType.EnvAttemptDebuff)
{
    protected override Dictionary<AbilityParam, int> GetLocalizationDataInternal(AbilityState abilityState, AbilityEntities entities) => [];
}

/// <summary>Whom the owner has at its mercy: targets that are held fast, or stand next to a friend of its faction.</summary>
public sealed class FearedInterrogator_TargetEffect() : BaseEffect(TriggeredAbilityType.FearedInterrogator)
{
    protected override TargetsSelector Targets
    {
        get
        {
            var targets = DSL.ValidNormalAttackTargets(DSL.Owner, DSL.Tiles(DSL.Owner));
            var friends = DSL.UnitsFromFaction(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()) - DSL.Owner, UnitFaction.Umbrathi);
            return DSL.Unique(
                DSL.EntitiesWithEffects(targets, [EffectType.Stunned, EffectType.Pinned])
                + DSL.Filter(targets, DSL.Any(DSL.AdjacentUnits(DSL.ActiveTarget, unique: true), DSL.Contains(friends, DSL.ActiveTarget))));
        }
    }
}

/// <summary>Those whom a launcher's crew can make out, because friends are near them.</summary>
public sealed class BrunhalRocketLauncher_SpottedTargetEffect() : BaseEffect(ActiveAbilityType.BrunhalRocketLauncher)
{
    protected override TargetsSelector Targets
    {
        get
        {
            var near = DSL.SurroundingUnits(DSL.ActiveTarget, Constant(Const.range), unique: true, includeCenter: false);
            return DSL.Filter(
                DSL.Enemies(SourceUnit, DSL.SurroundingUnits(DSL.Owner, 1, unique: true, includeCenter: true)),
                DSL.AmountIsGreaterThanZero(DSL.UnitsFromFaction(DSL.Friends(SourceUnit, near), UnitFaction.BelvoraOrdovar)));
        }
    }

    /// <summary>No rockets come from a launcher that is gone, so nobody stays spotted for it.</summary>
    public override List<ITriggeredAbility> CreateHandleTriggerAbilities(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType is EventTriggerType.UnitRemoved or EventTriggerType.PreUnitDeath_2
            ? React(DSL.AreEqual(GetSourceUnitSelector(effect), DSL.Target), GetRemoveEffectBehaviour(effect))
            : base.CreateHandleTriggerAbilities(entities, effect, triggerType);
}

/// <summary>Active while the owner is so badly wounded that its hammer strikes harder.</summary>
public sealed class HammerOfWrath_ConditionalDamageEffect() : BaseEffect(ActiveAbilityType.HammerOfWrath)
{
    protected override AbilityTrigger ActiveWhen => GetDoubleCondition();

    public AbilityTrigger GetDoubleCondition() => DSL.StatPercentageIsBelowOrEqual(
        DSL.Owner, StatType.Health, DSL.ConfigConst(ActiveAbilityType.HammerOfWrath, Const.healthPct));
}

/// <summary>While its owner is on the way.</summary>
public sealed class LivingLightning_MovingEffect : BaseEffect
{
    protected override AbilityTrigger EndsWhen => DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsActor;
}

public sealed class MartialSuperiority_VisualEffect() : BaseEffect(TriggeredAbilityType.MartialSuperiority)
{
    protected override AbilityTrigger ActiveWhen => !DSL.IsOwnersTurn();
}

public sealed class PlasmaCannon_VisualEffect() : BaseEffect(ActiveAbilityType.PlasmaCannon)
{
    protected override AbilityTrigger ActiveWhen => DSL.CanUseAbility(DSL.Owner, ActiveAbilityType.PlasmaCannon);
}
