/*
 * Gives one unit's normal attack the element and symbol of its own strikes, and a shine from its
 * head instead of the usual mark.
 */
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>An attack with the tongue.</summary>
[Shows(ActiveAbilityType.NormalAttack, ActiveAbilityType.Brem_NormalAttack, Unit = Eater)]
public sealed class PewPewAttackVisuals : SpecialNormalAttackVisuals
{
    private const string Eater = "umbraElstan";

    protected override Element? Own => Looks.OfUnit(Eater).Strikes?.Element;
    protected override string Thing => Looks.OfUnit(Eater).Strikes?.Thing ?? "";
    /// <summary>
    /// The base class calls this only when there are hit targets, which the first index needs.
    /// </summary>
    protected override void ShowMark() => Shine(Caster.GetPivotPoint(UnitViewPivotPoint.Head).Position, PlaceOf(HitTargets[0]), 1.3f);
}
