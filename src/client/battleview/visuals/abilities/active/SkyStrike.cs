using System.Collections;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>Over everybody's head, and down on the victim.</summary>
[Shows(ActiveAbilityType.SkyStrike)]
public sealed class SkyStrikeVisuals : StyledAbilityVisuals
{
    protected override bool RunsFirst => true;
    [FromView] public float JumpTime = 0.4f, JumpHeight = 7;

    /// <summary>Whoever stands beside his victim already comes from the sky all the same, and without a victim he only walks.</summary>
    protected override IEnumerator Show()
    {
        yield return OwnMoves().Count == 0 ? Dive(JumpHeight) : HitTargets.Count > 0 ? Leap(JumpTime, JumpHeight) : Run();
    }
}
