/*
 * Brings a fly-by in from the left or right edge of the board and, once it has yielded, lets
 * things arrive from the sky.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Bombs fall on all targets along the way. One of them doesn't explode.</summary>
[Shows(ActiveAbilityType.AirshipStrike_Attack)]
public sealed class AirshipStrike_AttackVisuals : StyledAbilityVisuals
{
    private const float FromCorners = 0.4f;
    protected override string SoundName => "bombard";
    protected override void Animate() => AttackAsAlways();

    protected override IEnumerator Show()
    {
        // Even health picks the left edge and odd health the right: 40 gives left, 41 gives right.
        var side = Caster.Health % 2 == 0 ? AbilityVisualsUtils.BoardEdge.Left : AbilityVisualsUtils.BoardEdge.Right;
        yield return Flyby(from: Utils.Board.Geometry.GetRandomPointOnBoardEdge(boardEdge: side, minDistanceFromEdge: FromCorners));
        yield return Summon(Arrival.FromSky);
    }
}
