using Engine;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows the tier that is being filled. Points that were gained since the last time fill the bar visibly, tier by tier.</summary>
public sealed class TieredProgressRewardsProgressBarWithoutRewardPreviews : Behaviour
{
    private TextLabel _level = null!;
    private TextLabel? _name;
    private TieredProgressRewardsProgress _progress = null!;
    private CurrentProgression _target;

    /// <summary>The tier that the bar shows; null before the first time.</summary>
    private int? _shownLevel;

    internal RectProgressBar Bar { get; private set; } = null!;
    internal string LevelText => _level.Text;

    /// <summary>The place to which gained points fly.</summary>
    public Transform Target => _level.Transform;

    /// <summary>Makes a bar with texts and points above it.</summary>
    public static TieredProgressRewardsProgressBarWithoutRewardPreviews Create(EngineObject parent)
    {
        var row = Row(parent, 20);
        var plate = Panel("plate.gold", row, Align.MiddleLeft, 0, 0, 128, 112).Flow()
            .Explain("UI/BattlePass_Tooltip_Title_RewardTier", "UI/BattlePass_Tooltip_Body_RewardTier");
        var level = Text("", "title.center", plate, Align.MiddleCenter, 0, 1, 110, 74, Align.MiddleCenter);
        var middle = Stack(row, 8).Grow();
        var words = Row(middle);
        var name = Text("", "body", words).Grow();
        var points = Text("", "number", words);
        var bar = Progress(middle, "bar.fill.gold");
        bar.SetTextHidden(true);
        bar.Text = points;
        var it = On(row, bar, level);
        it._name = name;
        return it;
    }

    /// <param name="level">The label that shows the tier's number.</param>
    internal static TieredProgressRewardsProgressBarWithoutRewardPreviews On(Component place, RectProgressBar bar, TextLabel level)
    {
        var it = place.SceneObject.Add<TieredProgressRewardsProgressBarWithoutRewardPreviews>();
        (it.Bar, it._level, bar.IsHeard, bar.LightsUpWhenFull) = (bar, level, true, true);
        (level.MinSize, level.MaxSize) = (16, level.FontSize);
        return it;
    }

    /// <summary>Shows the progress. The bar does not animate the first time or when another season has begun.</summary>
    /// <param name="stopsAtReward">Whether the bar stops at a reward that was not claimed yet.</param>
    public void Show(TieredProgressRewardsProgress progress, bool stopsAtReward = false)
    {
        Aim(progress, stopsAtReward);
        if (_shownLevel == null || CompareWithTarget() > 0) Begin(_target.level, _target.progressOnLevel);
        else GoOn();
    }

    /// <summary>Shows the progress at once, without an animation.</summary>
    /// <inheritdoc cref="Show"/>
    public void ShowStatic(TieredProgressRewardsProgress progress, bool stopsAtReward = false)
    {
        Aim(progress, stopsAtReward);
        Begin(_target.level, _target.progressOnLevel);
    }

    /// <summary>Whether the bar has still to reach the progress that it was told.</summary>
    public bool HasPendingAnimation() => _shownLevel != null && CompareWithTarget() < 0;

    /// <summary>Forgets the shown progress, so that the next one appears without an animation.</summary>
    public void Forget()
    {
        Bar.Stop();
        _shownLevel = null;
    }

    private void Aim(TieredProgressRewardsProgress progress, bool stopsAtReward)
    {
        (_progress, _target) = (progress, stopsAtReward ? progress.GetShownProgression() : progress.UncappedProgression);
        // After the last reward points still add up, but the bar stays full.
        _target.progressOnLevel = Math.Min(_target.progressOnLevel, progress.GetPointsOf(_target.level));
    }

    private int CompareWithTarget() => (_shownLevel ?? 0, Bar.CurrentProgress).CompareTo((_target.level, _target.progressOnLevel));

    private void GoOn()
    {
        var goesOn = _shownLevel < _target.level;
        // The bar may have been full already, waiting for its reward to be claimed.
        if (goesOn && Bar.CurrentProgress >= Bar.MaxValue) BeginNext();
        else Bar.AnimateToValue(goesOn ? Bar.MaxValue : _target.progressOnLevel, goesOn ? BeginNext : null);
    }

    private void BeginNext()
    {
        Begin(_shownLevel!.Value + 1, 0);
        _level.Pop();
        GoOn();
    }

    private void Begin(int level, int points)
    {
        _shownLevel = level;
        // Endless tiers are not counted round by round.
        var last = _progress.RatingDeltas.Count - 1;
        var isEndless = _progress.UncappedProgressionIsEndless && level >= last;
        var number = Numbers.Write(BattlePassUIHelpers.GetTierDisplayNumber(isEndless ? last : level)) + (isEndless ? "+" : "");
        // Where the word "tier" stands beside the plate, the plate shows only the number.
        _level.Say(isEndless && _name == null ? "UI/TieredRewardProgression_Endless_Number" : number);
        _name?.Say("UI/BattlePass_Tier", ("LEVEL", number));
        Bar.Init(_progress.GetPointsOf(level), updateText: true);
        Bar.ImmediatelySetValue(points);
    }
}

public static class BattlePassUIHelpers
{
    /// <summary>The number that players read: the first tier is 0.</summary>
    public static int GetTierDisplayNumber(Level tierLevel) => tierLevel.ToZeroBasedIndex();

    /// <inheritdoc cref="GetTierDisplayNumber(Level)"/>
    public static int GetTierDisplayNumber(int tierIndex) => tierIndex;

    /// <returns>The price of the premium lane in a resource; null when it is sold for real money.</returns>
    public static Cost? GetPremiumPrice(IBattlePassModel pass, IResourceProgression resources) =>
        pass.GetPremiumProduct()?.cost is { } cost ? Cost.Of(new(cost.resourceType, cost.amount), resources) : null;
}
