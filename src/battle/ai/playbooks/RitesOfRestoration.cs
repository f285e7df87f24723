/*
 * Gates the ability twice. ShouldEvaluate needs some dead unit that can return, and
 * EvaluateInternal then needs enough dead of one kind and enough tiles. The utility itself comes
 * from the living units that would be healed.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability when it can bring back a dead hero or two dead summoned units.</summary>
public sealed class RitesOfRestorationPlaybook() : Playbook<RitesOfRestorationAbility>(ActiveAbilityType.RitesOfRestoration)
{
    private static readonly Fix64 _minUtility = 1;

    /// <summary>
    /// Nothing but the owner is known at this point, so the selector must work without a caster
    /// tile.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) => Ability.GetPossibleResurrectTargets().Count(new AbilityEntities(owner: unit)) > 0;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The position must have a main tile, as it is also used as the sole entry of casterTiles.
        var context = new AbilityEntities(caster: caster, owner: caster, casterTile: casterPosition.MainTile, casterTiles: [casterPosition.MainTile!]);
        // Starting from the minimum lets the cast pass with nobody to heal; three heal targets
        // give 1 + 3 = 4.
        return CanResurrectHeroes(1, context) || CanResurrectSummons(2, context)
            ? GenerateBucket(casterPosition, caster, _minUtility + Ability.GetHealTargets().SelectUniqueUnits(context).Count, _minUtility)
            : new();
    }

    private bool CanResurrectHeroes(int number, AbilityEntities context) => CanResurrect(Ability.GetPossibleResurrectHeroTargets(), number, context);
    private bool CanResurrectSummons(int number, AbilityEntities context) => CanResurrect(Ability.GetPossibleResurrectSummonTargets(), number, context);

    /// <summary>
    /// Two dead summoned units with one free tile do not qualify, because each needs a tile.
    /// </summary>
    private bool CanResurrect(TargetsSelector dead, int number, AbilityEntities context) =>
        dead.Count(context) >= number && Ability.GetResurrectTiles().Count(context) >= number;
}
