using Engine;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The tier that is being filled. What was gained since the last time fills the bar before the player's eyes, tier by tier.</summary>
public sealed class TieredProgressRewardsProgressBarWithoutRewardPreviews : Behaviour
{
    private TextLabel _level = null!;
    private TextLabel? _name;
    private TieredProgressRewardsProgress _progress = null!;
    private CurrentProgression _target;

    /// <summary>None before it has shown anything.</summary>
    private int? _shownLevel;

    internal RectProgressBar Bar { get; private set; } = null!;
    internal string LevelText => _level.Text;

    /// <summary>Where points fly to.</summary>
    public Transform Target => _level.Transform;

    /// <summary>With words and points above the bar.</summary>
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

    /// <param name="level">Tells the tier.</param>
    internal static TieredProgressRewardsProgressBarWithoutRewardPreviews On(Component place, RectProgressBar bar, TextLabel level)
    {
        var it = place.SceneObject.Add<TieredProgressRewardsProgressBarWithoutRewardPreviews>();
        (it.Bar, it._level, bar.IsHeard, bar.LightsUpWhenFull) = (bar, level, true, true);
        (level.MinSize, level.MaxSize) = (16, level.FontSize);
        return it;
    }

    /// <summary>The first time, and when another season begins anew, nothing was gained.</summary>
    /// <param name="stopsAtReward">It goes on once the reward is claimed.</param>
    public void Show(TieredProgressRewardsProgress progress, bool stopsAtReward = false)
    {
        Aim(progress, stopsAtReward);
        if (_shownLevel == null || CompareWithTarget() > 0) Begin(_target.level, _target.progressOnLevel);
        else GoOn();
    }

    /// <summary>At once, whatever was gained.</summary>
    /// <inheritdoc cref="Show"/>
    public void ShowStatic(TieredProgressRewardsProgress progress, bool stopsAtReward = false)
    {
        Aim(progress, stopsAtReward);
        Begin(_target.level, _target.progressOnLevel);
    }

    /// <summary>It has not come to all that it was told of yet.</summary>
    public bool HasPendingAnimation() => _shownLevel != null && CompareWithTarget() < 0;

    /// <summary>What comes next is shown as if nothing had been there before.</summary>
    public void Forget()
    {
        Bar.Stop();
        _shownLevel = null;
    }

    private void Aim(TieredProgressRewardsProgress progress, bool stopsAtReward)
    {
        (_progress, _target) = (progress, stopsAtReward ? progress.GetShownProgression() : progress.UncappedProgression);
        // After the last reward points may go on, but no bar shows them.
        _target.progressOnLevel = Math.Min(_target.progressOnLevel, progress.GetPointsOf(_target.level));
    }

    private int CompareWithTarget() => (_shownLevel ?? 0, Bar.CurrentProgress).CompareTo((_target.level, _target.progressOnLevel));

    private void GoOn()
    {
        var goesOn = _shownLevel < _target.level;
        // It may have been full while its reward was still to come.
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
        // A round more or less of what comes again and again says nothing.
        var last = _progress.RatingDeltas.Count - 1;
        var isEndless = _progress.UncappedProgressionIsEndless && level >= last;
        var number = Numbers.Write(BattlePassUIHelpers.GetTierDisplayNumber(isEndless ? last : level)) + (isEndless ? "+" : "");
        // Where words stand beside the plate, the number is enough and has room.
        _level.Say(isEndless && _name == null ? "UI/TieredRewardProgression_Endless_Number" : number);
        _name?.Say("UI/BattlePass_Tier", ("LEVEL", number));
        Bar.Init(_progress.GetPointsOf(level), updateText: true);
        Bar.ImmediatelySetValue(points);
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
