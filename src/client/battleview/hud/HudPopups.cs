#nullable disable annotations
using System.Collections;
using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>Clips of messages that come and go by themselves.</summary>
internal static class HudClips
{
    private const float FadeSeconds = 0.18f;

    /// <summary>Invisible at both ends.</summary>
    public static ClipPlayer ComeAndGo(SceneObject it, float seconds)
    {
        var group = it.Get<CanvasGroup>() ?? it.Add<CanvasGroup>();
        (group.Alpha, group.BlocksRaycasts) = (0, false);
        var player = it.Add<ClipPlayer>();
        player.Clip = new("ComeAndGo", seconds)
        {
            Pose = (transform, time) =>
            {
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

/// <summary>A unit on the board has risen to a higher rarity.</summary>
public sealed class RarityUpWidget : Behaviour
{
    internal ClipPlayer _popupAnimation;
    internal Localize _rarityLabel;
    internal Image _rarityFrame;

    public void Init() => _popupAnimation.SampleFirstFrameAndStop();

    public void Show(Rarity rarity)
    {
        var name = rarity.ToString().ToLowerInvariant();
        _rarityLabel.Term = "Upgrades/RarityName_" + rarity;
        _rarityLabel.Label.Color = Theme.Color(name);
        _rarityFrame.Style("tile." + name);
        if (ActiveAndEnabled) Run(HudClips.Play(_popupAnimation));
    }
}

/// <summary>From now on bombs close in from the ends of the board.</summary>
public sealed class EndBombardmentWidget : Behaviour
{
    internal ClipPlayer _popupAnimation;
    internal float _delay = 0.3f;

    public void Init() => _popupAnimation.SampleFirstFrameAndStop();

    public void Show()
    {
        if (ActiveAndEnabled) Run(HudClips.Play(_popupAnimation, _delay));
    }
}
