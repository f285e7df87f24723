/*
 * Holds attacks in which one target leads to the next. RapidShotAbility uses itself again and
 * passes a counter along, RazorClawsAbility lets a chain spend a shrinking pool of damage, and
 * SwordStormAbility draws its path from neighbour to neighbour. Their state lives in TempData or
 * in locals, not in fields, so each use starts afresh.
 */
namespace KalnBattle;

// Abilities that strike again and again, from one target to the next.

/// <summary>Each shot that kills is followed by another, at any target in range.</summary>
public sealed class RapidShotAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public TargetsSelector PossibleTargets(ITargetsSelector caster) => DSL.UnitsFromTargetingOptions(caster, TargetingOptions);
    public IAmountFormula DamageAmount(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var shots = abilityState.TempData.Counter + 1;
        var shot = DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, MinMaxDamage(abilityState), AbilityType);
        // Ends the recursion. With maxTargets 3, the uses count 1, 2 and 3, and the third returns
        // a bare shot with no follow-up.
        if (shots >= Config.GetNumberConstant(Const.maxTargets)) return shot;
        var next = DSL.UseActiveAbility(
            DSL.Caster, DSL.PickRandomly(PossibleTargets(DSL.Caster), 1), ActiveAbilityType.RapidShot, AbilityType,
            options: new() { SkipEndTurnFlag = true, TempData = new() { Counter = shots } });
        return shot & DSL.Kill(DSL.Caster, DSL.DeadUnits(DSL.Target)) & DSL.If(DSL.IsDead(DSL.Target), next);
    }
}

/// <summary>Tears through the target, armour and all. What it did not need hits the enemies beside the caster.</summary>
public sealed class RazorClawsAbility() : AActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public int Damage(AbilityState abilityState) => Config.GetVariableForLevel(Var.dmg, abilityState);
    public TargetsSelector AdjacentEnemies() => DSL.AdjacentEnemies(DSL.Caster, DSL.CasterTile, unique: true) - DSL.Target;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var left = Damage(abilityState);
        var damage = DSL.GetMutable(0);
        var takeShare = DSL.Do(context =>
        {
            // Must run before the strike, because it reads the health that is still there. With 12
            // damage and a target of 5 health, the target is struck with 12 and 7 are left; a
            // neighbour of 4 is then struck with 7, leaving 3. At 0 the check below stops further
            // strikes.
            damage.Set(left);
            left -= Math.Min(left, context.Target.GetStat(StatType.Health, StatPart.Current));
        });
        // The strike is built once and reads the mutable amount when it runs. Armour is bypassed,
        // which is why health alone is subtracted from the pool.
        var strike = DSL.AttackWithAttackDamage(DSL.Caster, DSL.ActiveTarget, damage, AbilityType, new AttackDamageBehaviourOptions { BypassArmor = true });
        Execute(
            DSL.ChainBehaviour(
                DSL.Target, _ => AdjacentEnemies(), DSL.Get(6),
                DSL.If(DSL.IsAlive(DSL.Caster), takeShare & DSL.If(DSL.AmountIsEqualOrGreater(damage, DSL.One), strike))),
            entities);
    }
}

/// <summary>Two sweeps, each from the target to an enemy beside it, and on to one beside that. All is dark where they pass.</summary>
public sealed class SwordStormAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // Each call makes its own picks, so the two sweeps can take different paths.
        return Sweep() & Sweep();

        AbilityBehaviour Sweep()
        {
            // The pick is random, so it is cached: the darkness, the strike and the search for the
            // third all have to mean the same enemy.
            var second = DSL.Cache(Neighbour(DSL.AdjacentEnemies(DSL.Caster, DSL.Target, unique: true)));
            var third = Neighbour(DSL.AdjacentEnemies(DSL.Caster, second, unique: true) - DSL.Target);
            return DSL.Group(StrikeInTheDark(DSL.Target) & StrikeInTheDark(second) & StrikeInTheDark(third), DSL.None(), GroupType.DamageChain);
        }

        TargetsSelector Neighbour(TargetsSelector enemies) => DSL.PickRandomly(enemies, 1);

        AbilityBehaviour StrikeInTheDark(TargetsSelector target) =>
            DSL.AddEffect(EffectType.Darkness, AbilityStateReference, DSL.Tiles(target))
            & DSL.AttackWithAttackDamage(DSL.Caster, target, MinMaxDamage(abilityState), AbilityType);
    }
}
