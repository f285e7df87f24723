namespace KalnBattle;

// Abilities that others run, or read.

/// <summary>Does nothing by itself: others ask who has it, and read its numbers.</summary>
public class EmptyTriggeredAbility : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Nothing();
}

public sealed class AblativePlatingAbility : EmptyTriggeredAbility;

public sealed class AncientFuryAbility : EmptyTriggeredAbility;

public sealed class BlisteringAssaultAbility : EmptyTriggeredAbility;

public sealed class FeederTendrilsAbility : EmptyTriggeredAbility;

/// <summary>The owner's shots hit enemies next to the target, too.</summary>
public sealed class ShotsquallAbility : EmptyTriggeredAbility
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Ranged;

    public static TargetsSelector GetAdditionalTargets(DSLFactory dsl, IAmountFormula range) =>
        dsl.SurroundingEnemies(dsl.Owner, range, unique: true) & dsl.Unobscured(dsl.Owner, dsl.Enemies(dsl.Caster, dsl.AdjacentUnits(dsl.Target, unique: true)));

    public static TargetsSelector GetAllTargets(DSLFactory dsl, IAmountFormula range) => dsl.Target + GetAdditionalTargets(dsl, range);
}

/// <summary>Strikes even when the attacker has died meanwhile.</summary>
public sealed class AnnihilatorBeam_AttackAbility : FiredPart
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAbilityDamage(
        DSL.Caster, DSL.Target, MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Piercing), GetHits(),
        ActiveAbilityType.AnnihilatorBeam);
}

/// <summary>The reinforcements attack at once.</summary>
public sealed class CallGnawerSwarms_SpawnAbility : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        DSL.Caster, DSL.Tiles(DSL.Target), Config.GetStringConstant(Const.unitId),
        SummonOptions(abilityState) with { Behaviour = DSL.PerformAIAttack(DSL.ActiveTarget, allowOnlyMove: true) });
}

/// <summary>Shows that the unit is a shade.</summary>
public sealed class ShadeAttackAbility : EmptyTriggeredAbility;
