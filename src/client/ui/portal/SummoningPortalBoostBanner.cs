using Engine;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>For a while the portal is kinder than usual, mostly to new players.</summary>
public sealed class SummoningPortalBoostBanner : Behaviour
{
    /// <param name="ActiveBoosterTime">None when it is as always.</param>
    public sealed record ViewData(TimeSpan? ActiveBoosterTime);

    private Countdown _time = null!;
    private Action? _onOver;

    /// <param name="onOver">For whoever tells chances, which are lower then.</param>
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
