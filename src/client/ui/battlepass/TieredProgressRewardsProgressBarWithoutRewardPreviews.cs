using Engine;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The tier that is being filled. What was gained since the last time fills the bar before the player's eyes, tier by tier.</summary>
public sealed class TieredProgressRewardsProgressBarWithoutRewardPreviews : Behaviour
{
    private TextLabel _level = null!, _name = null!, _points = null!;
    private RectProgressBar _bar = null!;
    private TieredProgressRewardsProgress _progress = null!;
    private (int Level, int Points)? _shown;

    /// <summary>Where points fly to.</summary>
    public Transform Target => _level.Transform;

    public static TieredProgressRewardsProgressBarWithoutRewardPreviews Create(EngineObject parent)
    {
        var row = Row(parent, 20);
        var it = row.SceneObject.Add<TieredProgressRewardsProgressBarWithoutRewardPreviews>();
        var plate = Panel("plate.gold", row, Align.MiddleLeft, 0, 0, 128, 112).Flow()
            .Explain("UI/BattlePass_Tooltip_Title_RewardTier", "UI/BattlePass_Tooltip_Body_RewardTier");
        it._level = Text("", "title.center", plate, Align.MiddleCenter, 0, 1, 110, 74, Align.MiddleCenter);
        var middle = Stack(row, 8).Grow();
        var words = Row(middle);
        it._name = Text("", "body", words).Grow();
        it._points = Text("", "number", words);
        it._bar = Progress(middle, "bar.fill.gold");
        it._bar.IsHeard = true;
        return it;
    }

    public void Show(TieredProgressRewardsProgress progress)
    {
        _progress = progress;
        var now = (progress.UncappedProgression.level, progress.UncappedProgression.progressOnLevel);
        // Another season begins anew.
        if (_shown is not { } last || last.CompareTo(now) > 0) _shown = now;
        GoOn();
    }

    private void GoOn()
    {
        var (level, points) = _shown!.Value;
        var (target, needed) = (_progress.UncappedProgression, _progress.GetPointsOf(level));
        // A round more or less of what comes again and again says nothing.
        var last = _progress.RatingDeltas.Count - 1;
        var isEndless = _progress.UncappedProgressionIsEndless && level >= last;
        var number = Numbers.Write(BattlePassUIHelpers.GetTierDisplayNumber(isEndless ? last : level)) + (isEndless ? "+" : "");
        _level.Text = number;
        _name.Say("UI/BattlePass_Tier", ("LEVEL", number));
        _bar.Init(needed, hideText: true);
        _bar.ImmediatelySetValue(points);
        var end = level < target.level ? needed : target.progressOnLevel;
        _points.Text = Numbers.Write(points, needed);
        _shown = (level, end);
        if (points != end) _bar.AnimateToValue(end, GoToNextLevel, (_, value) => _points.Text = Numbers.Write((int)value, needed));
        else GoToNextLevel();
    }

    private void GoToNextLevel()
    {
        if (_shown!.Value.Level >= _progress.UncappedProgression.level) return;
        _shown = (_shown.Value.Level + 1, 0);
        SoundPlayer.Instance?.OnMeterFinishedFilling();
        _level.Pop();
        GoOn();
    }
}

public static class BattlePassUIHelpers
{
    /// <summary>The road begins with tier 0.</summary>
    public static int GetTierDisplayNumber(Level tierLevel) => tierLevel.ToZeroBasedIndex();

    /// <inheritdoc cref="GetTierDisplayNumber(Level)"/>
    public static int GetTierDisplayNumber(int tierIndex) => tierIndex;

    /// <returns>None for what is paid elsewhere.</returns>
    public static Cost? GetPremiumPrice(IBattlePassModel pass, IResourceProgression resources) =>
        pass.GetPremiumProduct()?.cost is { } cost ? Cost.Of(new(cost.resourceType, cost.amount), resources) : null;
}
