/*
 * Builds and runs clips for messages that come and go by themselves. ComeAndGo puts a CanvasGroup
 * and a ClipPlayer on an object, and Play is the coroutine that starts the player and ends when
 * its clip does.
 */
using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Animation clips for messages that appear and disappear by themselves.</summary>
internal static class HudClips
{
    private const float FadeSeconds = 0.18f;

    /// <summary>Makes a clip that fades an object in and out.</summary>
    public static ClipPlayer ComeAndGo(SceneObject it, float seconds)
    {
        var group = it.GetOrAddComponent<CanvasGroup>();
        (group.Alpha, group.BlocksRaycasts) = (0, false);
        var player = it.Add<ClipPlayer>();
        player.Clip = new("ComeAndGo", seconds)
        {
            Pose = (transform, time) =>
            {
                // The distance to the nearer end sets the strength: with 2 seconds, time 0.09 and
                // time 1.91 both give 0.5, so a scale of 0.925.
                var shown = Math.Clamp(MathF.Min(time, seconds - time) / FadeSeconds, 0, 1);
                transform.SceneObject.Get<CanvasGroup>()!.Alpha = shown;
                transform.LocalScale = new(0.85f + 0.15f * shown, 0.85f + 0.15f * shown, 1);
            },
        };
        return player;
    }

    public static IEnumerator Play(ClipPlayer player, float delay = 0)
    {
        yield return new WaitFrameEnd();
        player.SampleFirstFrameAndStop();
        if (delay > 0) yield return new WaitSeconds(delay);
        player.Play();
        while (player.Playing) yield return null;
    }
}
