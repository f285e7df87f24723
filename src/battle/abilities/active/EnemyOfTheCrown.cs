/*
 * Marks the target first and then lets one random friend next to it, other than the caster, make a
 * normal attack, so the mark is in place when the attack comes.
 */
namespace KalnBattle;

/// <summary>Marks the target, and makes a friend next to it attack it.</summary>
public sealed class EnemyOfTheCrownAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    public TargetsSelector AbleFriends() =>
        DSL.UnitsWhoCanAttack(DSL.Friends(DSL.Caster, DSL.AdjacentUnits(DSL.Target, unique: true)) - DSL.Caster, DSL.Target);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // Cached so that the random choice is made once.
        var attacker = DSL.Cache(DSL.PickRandomly(AbleFriends(), 1), matchAbilityEntities: false);
        return DSL.AddEffect(EffectType.Marked, AbilityStateReference, DSL.Target)
            & DSL.UseNormalAttack(attacker, DSL.Target, AbilityType, options: new() { SkipEndTurnFlag = true });
    }
}
