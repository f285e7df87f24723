using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The unit jumps away and lands on another one, which is thrown aside.</summary>
[Shows(TriggeredAbilityType.Bounce)]
public sealed class BounceVisuals : StyledPassiveVisuals
{
    private const float BounceDuration = 0.5f, ArcHeight = 4, ScaleAtPeak = 1.1f;
    protected override GroupMessage GetMainGroup() => FindBlows();
    protected override bool IsAlwaysSeen => OwnMoves().Count > 0;

    /// <summary>The death of a unit with this ability is delayed until it is certain that it can't jump away. It is played here.</summary>
    protected override IEnumerator ExecuteInternal()
    {
        if (GetInfoMessage(0) is not { } death || !death.Tags.TryGetValue(TagKey.Attack_WasOverkill, out var wasOverkill)) return base.ExecuteInternal();
        if (!Caster.IsNullOrDisposed()) Caster.PlayDeadOrOverkill(wasOverkill == 1);
        return Enumerable.Empty<object>().GetEnumerator();
    }

    protected override IEnumerator Show()
    {
        var jump = OwnMoves();
        if (jump.Count > 0)
        {
            ShowAt(Caster, "dust", 1.2f);
            yield return Utils.Actions.Move.MoveInArcCoroutine(Caster, Caster.Position, EndOf(Caster, jump), BounceDuration, ArcHeight, ScaleAtPeak);
            Crash(Caster);
        }
        foreach (var target in HitTargets.ToArray()) Strike(target);
        // The tile becomes free only when the other unit was pushed away.
        Push();
        if (jump.Count > 0) Arrive(Caster, jump);
    }
}
