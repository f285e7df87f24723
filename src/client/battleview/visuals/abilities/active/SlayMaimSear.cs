using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>Three attacks with three weapons.</summary>
[Shows(ActiveAbilityType.SlayMaimSear)]
public sealed class SlayMaimSearVisuals : StyledAbilityVisuals
{
    private int _strike;

    private IReadOnlyList<string> Further => Looks.Of(Name).Next;
    protected override string Thing => _strike > 0 ? Further[_strike - 1] : base.Thing;

    protected override IEnumerator Show()
    {
        // Each of them is a separate attack, so another target can be hit when the first one has died.
        var strikes = HitTargets.GroupBy(target => target.Parent).Select(strike => strike.ToArray()).Take(1 + Further.Count).ToArray();
        IBoardElementView? ground = null;
        // If no target is left, the other weapons hit the place of the last one.
        for (_strike = 0; strikes.Length > 0 && _strike <= Further.Count; _strike++)
        {
            var blows = _strike < strikes.Length ? strikes[_strike] : [];
            var place = blows.Length > 0 ? PlaceOf(blows[0]) : ground;
            ground = (place as AUnitView)?.MainTile ?? place;
            if (_strike > 0 && place != null && !Caster.IsNullOrDisposed()) Caster.LookAt(place);
            // The last attack also hits units farther away.
            if (_strike == Further.Count) yield return Throw(place);
            else yield return Utils.Flow.Wait.WaitForSeconds(ShowStroke(place));
            Crash(place, 0.7f);
            foreach (var target in blows) Strike(target, "slash");
        }
        _strike = 0;
    }
}
