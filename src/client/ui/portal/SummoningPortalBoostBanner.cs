using Engine;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Tells that the portal has better chances for some time, mostly for new players.</summary>
public sealed class SummoningPortalBoostBanner : Behaviour
{
    /// <param name="ActiveBoosterTime">The remaining time; null without a boost.</param>
    public sealed record ViewData(TimeSpan? ActiveBoosterTime);

    private Countdown _time = null!;
    private Action? _onOver;

    /// <param name="onOver">Called at the end of the boost, as the chances change.</param>
    public static SummoningPortalBoostBanner Create(EngineObject parent, Action? onOver = null)
    {
        var row = Row(parent, 12, "line.gold");
        Sign("star", "gold", row, 44);
        var it = row.TaughtAs(TutorialType.StarterBoosterWidget).SceneObject.Add<SummoningPortalBoostBanner>();
        (it._onOver, it._time) = (onOver, Countdown.On(Text("", "body", row).Grow()));
        return it;
    }

    public void Show(ViewData data, ITimeSource time)
    {
        SceneObject.SetActive(data.ActiveBoosterTime != null);
        if (data.ActiveBoosterTime is { } left)
            _time.Show(
                time.GetServerTimeUtcAsDateTime() + left, time, (label, first, second) => label.Show("UI/Portal_Booster", ("TIME", TimeStringUtil.OneLineFormat(first, second))),
                () =>
                {
                    SceneObject.SetActive(false);
                    _onOver?.Invoke();
                });
    }
}

public static class PlayerBoostHelper
{
    public static SummoningPortalBoostBanner.ViewData GetBannerBoostData(INewPlayerBoostProgression playerBoostProgression) => new(playerBoostProgression.GetRemainingTime());
}
