using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>
/// What abilities look like that only change the numbers of a blow: a thing in the colour of an element, shown by <see cref="BattleFeel"/> at the moment when
/// they do so. Those whose content says nothing of blows (ground, marks, rules that everybody knows) are not shown.
/// </summary>
/// <param name="Thing">Of <see cref="PropArt.Names"/>.</param>
/// <param name="Ability">Where it comes from, if from one.</param>
internal sealed record BlowLook(Element Element, string Thing, string Ability)
{
    public static BlowLook? Of(EffectType effect) => Looks.Of(effect) is { Blow: var (thing, element), Owner: var owner } ? new(element, thing, owner) : null;

    /// <summary>Abilities that harden somebody's armour for good.</summary>
    public static BlowLook? OfArmour(AUnitView unit) =>
        unit.GetAbility(TriggeredAbilityType.AblativePlating) != null ? OfAbility(TriggeredAbilityType.AblativePlating) : null;

    /// <summary>Somebody who is weak from behind, when the blow comes from there.</summary>
    public static BlowLook? OfRear(AUnitView unit, TileView? from) =>
        from?.HasEffect(EffectType.WeakerRearArmourTile) == true && unit.GetAbility(TriggeredAbilityType.WeakerRearArmour) != null
            ? OfAbility(TriggeredAbilityType.WeakerRearArmour) : null;

    private static BlowLook OfAbility(TriggeredAbilityType ability) => new(Element.Steel, Looks.Of(ability.ToString()).Thing, ability.ToString());

    /// <summary>Whose ability it is: somebody's own, or that of the nearest one who shares it with him.</summary>
    public AUnitView FindOwner(IKalnGameViews views, AUnitView unit)
    {
        if (Has(unit)) return unit;
        var (owner, nearest) = (unit, float.MaxValue);
        foreach (var other in views.GetAllUnitViews())
        {
            if (other.IsNullOrDisposed() || other.IsDead() || !Has(other)) continue;
            var far = Vector3.DistanceSquared(other.Position, unit.Position);
            if (far < nearest) (owner, nearest) = (other, far);
        }
        return owner;

        bool Has(AUnitView it) => it.Abilities.Exists(known => (known.TriggeredAbility?.Type.ToString() ?? known.ActiveAbility?.Type.ToString() ?? "") == Ability);
    }
}
