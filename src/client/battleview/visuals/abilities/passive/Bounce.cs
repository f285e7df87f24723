using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Away, and down on whoever is there, who is thrown aside.</summary>
[Shows(TriggeredAbilityType.Bounce)]
public sealed class BounceVisuals : StyledPassiveVisuals
{
    private const float BounceDuration = 0.5f, ArcHeight = 4, ScaleAtPeak = 1.1f;
    protected override GroupMessage GetMainGroup() => FindBlows();
    protected override bool IsAlwaysSeen => OwnMoves().Count > 0;

    /// <summary>Whoever could jump away does not fall with the blow that kills him, but only when it is clear that he stays.</summary>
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
        // The tile is free only when whoever stood there has left it.
        Push();
        if (jump.Count > 0) Arrive(Caster, jump);
    }
}
