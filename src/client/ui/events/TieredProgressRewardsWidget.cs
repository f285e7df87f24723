using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>The progress on an event's track of rewards, with all its tiers, the next reward and the last one.</summary>
public sealed class TieredProgressRewardsWidget : Behaviour
{
    private PvpTierProgressBar _progressBar = null!;
    private ITieredProgressRewardsProgression _tieredProgressRewardsProgression = null!;
    private IProductProgression _productProgression = null!;
    private Action? _onProgressAnimationFinished;

    /// <param name="title">The name of what is counted.</param>
    /// <param name="whenFull">The text when the last reward was reached.</param>
    public static TieredProgressRewardsWidget Create(EngineObject parent, string title, string whenFull)
    {
        // The bar explains itself by the title, as not all of the rewards are chests.
        var bar = PvpTierProgressBar.Create(parent, title, whenFull).Explain(title);
        var it = bar.SceneObject.Add<TieredProgressRewardsWidget>();
        it._progressBar = bar;
        return it;
    }

    public void Init(
        GuiId guiId, IViewCommandExecutor viewCommandExecutor, ITooltipManager? tooltipManager, ITieredProgressRewardsProgression tieredProgressRewardsProgression,
        IProductProgression productProgression, IWidgetPool? widgetPool, Action? onProgressAnimationFinished)
    {
        (_tieredProgressRewardsProgression, _productProgression, _onProgressAnimationFinished) = (tieredProgressRewardsProgression, productProgression, onProgressAnimationFinished);
        _progressBar.Init(guiId, viewCommandExecutor, tooltipManager, widgetPool);
    }

    /// <summary>Shows the progress without an animation. Does nothing when the event has no track.</summary>
    public void ShowImmediately(LiveEventComponentUuid liveEventComponentUuid) =>
        ShowImmediately(_tieredProgressRewardsProgression.GetProgress(liveEventComponentUuid), _tieredProgressRewardsProgression.GetMilestoneChestTiers(liveEventComponentUuid));

    /// <inheritdoc cref="ShowImmediately(LiveEventComponentUuid)"/>
    public void ShowImmediately(TieredProgressRewardsProgress? progress, IChestTiers? chestTiers)
    {
        if (progress == null || chestTiers == null)
        {
            Hide();
            return;
        }
        _progressBar.Setup(
            Convert(progress.NextRewardToClaim, chestTiers), Convert(progress.FinalReward, chestTiers), progress.RatingDeltas, progress.CurrentProgression,
            KalnLocalization.LinearHeroEvent.LinearHeroEvent_MilestoneTooltip, checkForFinalReward: true);
    }

    /// <summary>Animates from the shown progress to the present one.</summary>
    public void ShowAnimateFromCurrentlyDisplayedValues(LiveEventComponentUuid liveEventComponentUuid) =>
        ShowAnimateFromCurrentlyDisplayedValues(_tieredProgressRewardsProgression.GetProgress(liveEventComponentUuid));

    /// <inheritdoc cref="ShowAnimateFromCurrentlyDisplayedValues(LiveEventComponentUuid)"/>
    public void ShowAnimateFromCurrentlyDisplayedValues(TieredProgressRewardsProgress? progress)
    {
        if (progress == null)
        {
            Hide();
            return;
        }
        SceneObject.SetActive(true);
        _progressBar.AnimateProgress(progress.CurrentProgression, _onProgressAnimationFinished, null, null);
    }

    public void Hide()
    {
        _progressBar.Unload();
        SceneObject.SetActive(false);
    }

    private PvpTierProgressBar.IReward? Convert(PossibleRewardStringOrChestId reward, IChestTiers chestTiers) => _tieredProgressRewardsProgression.GetNextRewardToClaim(reward) switch
    {
        PossibleChestReward chest => new PvpTierProgressBar.ChestReward(_productProgression.GetChestType(chest.ChestId), chest.ChestId, chestTiers),
        PossibleDropTableReward dropTable => new PvpTierProgressBar.DropTableReward(dropTable.PossibleReward),
        _ => null,
    };
}
