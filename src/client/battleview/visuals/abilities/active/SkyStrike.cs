using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The caster jumps high over the others and lands on his target.</summary>
[Shows(ActiveAbilityType.SkyStrike)]
public sealed class SkyStrikeVisuals : StyledAbilityVisuals
{
    protected override bool RunsFirst => true;
    public float JumpTime = 0.4f, JumpHeight = 7;

    /// <summary>If the caster already stands beside his target, he still comes from the sky. Without a target he only walks.</summary>
    protected override IEnumerator Show()
    {
        yield return OwnMoves().Count == 0 ? Dive(JumpHeight) : HitTargets.Count > 0 ? Leap(JumpTime, JumpHeight) : Run();
    }
}
