namespace KalnBattle;

// Attacks that go on from one target to the next.

/// <summary>Jumps to enemies next to any that it has hit, to each once.</summary>
public sealed class ChainLightningAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => DSL.ChainAbilityDamage(
        DSL.Target, hit => DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(hit, unique: true)), Variable(Var.maxAdjacentTargets, abilityState),
        MinMaxDamage(abilityState), AbilityType, damageType: DamageType.Magical, chainOptions: new() { SelectNextTargetBeforeExecutingTheLast = true });
}

/// <summary>Jumps to an enemy next to the one that it has just hit, and may come back.</summary>
public sealed class CursedArrowAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    public TargetsSelector AdjacentEnemiesOfUnit(TargetsSelector unit) => DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(unit, unique: true));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => DSL.ChainAbilityDamage(
        DSL.Target, hit => AdjacentEnemiesOfUnit(DSL.Last(hit)), Variable(Var.maxNrOfJumps, abilityState), DmgDamage(abilityState), AbilityType,
        damageType: DamageType.Magical, chainOptions: new() { CanRepeatTarget = true, SelectNextTargetBeforeExecutingTheLast = true });
}

/// <summary>Goes on to another enemy as long as it kills.</summary>
public sealed class DanceOfDaggersAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula AttackAmount(AbilityState abilityState) => DmgDamage(abilityState);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        Hit(DSL.Target, AttackAmount(abilityState))
        & DSL.Kill(DSL.Caster, DSL.DeadUnits(DSL.Target))
        & DSL.If(
            DSL.IsDead(DSL.Target),
            DSL.PerformAIAbility(
                DSL.Caster, ActiveAbilityType.DanceOfDaggers, allowOnlyMove: false, overrideMovement: Config.GetNumberConstant(Const.maxMov)));
}

/// <summary>Spends projectiles on one tile after the other, and leaves ice there. It prefers tiles away from the caster.</summary>
public sealed class FrostSpikesAbility() : ADeprecatedActiveAbility(TargetingOptions.NormalAttackTileOptions, AbilityAttackType.Others)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        int most = Config.GetVariableForLevel(Var.maxProjectiles, abilityState), leastPerTile = Config.GetNumberConstant(Const.minProjectilesPerTile);
        var projectiles = DSL.LimitedAmount(
            DSL.RandomAmount(Config.GetVariableForLevel(Var.minProjectiles, abilityState), most),
            DSL.RandomAmount(leastPerTile, Config.GetNumberConstant(Const.maxProjectilesPerTile)));
        // A product is asked for its least and its greatest, which would take projectiles twice. A quotient is asked once.
        var damage = DSL.Divide(DSL.Multiply(projectiles, DmgDamage(abilityState)), DSL.One);
        return DSL.ChainBehaviour(
            DSL.Target, hit => projectiles.Remaining() <= 0 ? DSL.Null() : NextTile(hit), DSL.Direct((leastPerTile == 0 ? 0 : most / leastPerTile) - 1),
            DSL.AbilityAreaDamage(DSL.Caster, DSL.ActiveTarget, damage, AbilityType, DamageType.Magical)
            & DSL.AddEffect(EffectType.Ice, AbilityStateReference, DSL.ActiveTarget),
            new() { CanRepeatTarget = true });
    }

    private TargetsSelector NextTile(TargetsSelector hit)
    {
        var around = DSL.AdjacentTiles(DSL.Last(hit));
        var unhit = around - hit - DSL.CasterTile;
        return DSL.First(
            DSL.PickRandomly(unhit - DSL.AdjacentTiles(DSL.CasterTile), 1) + DSL.PickRandomly(unhit, 1) + DSL.PickRandomly(around, 1), 1);
    }
}

/// <summary>Each crow picks an enemy anywhere, summoned ones first, and pecks at its armour.</summary>
public sealed class MurderOfCrowsAbility() : AActiveAbility(
    new(true, TargetingRange.WholeBoard, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var damage = DSL.Get(Config.GetVariableForLevel(Var.dmg, abilityState) + entities.Caster.GetAbilityStatModification(Var.extraDmg));
        int crows = Config.GetNumberConstant(Const.nrOfProjectiles) + entities.Caster.GetAbilityStatModification(Const.nrOfProjectiles);
        for (; crows > 0; crows--)
        {
            var candidates = DSL.Randomize(DSL.Enemies(DSL.Caster, DSL.AllAliveUnits()));
            var preferred = DSL.Randomize(DSL.UnitsWithTrait(candidates, UnitTrait.Summon));
            Execute(HitWithAbility(DSL.First(preferred + candidates, 1), damage, DamageType.Physical, new() { ArmorFirst = true }), entities);
        }
    }
}
