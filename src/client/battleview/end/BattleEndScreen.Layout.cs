/*
 * Builds the parts of the battle result screen in code and declares the types of its steps. Build
 * fills the widget fields once, hooks the buttons up to their handlers and registers each step
 * with AddState. The rest of the class then fetches a step by its type when it moves on, so a step
 * that is entered there must be registered here. What is visible is decided later, by the Show
 * methods.
 */
using Engine;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>
/// The step types add little to their bases. They exist so that two steps of one base, such as this
/// one and the next, can be registered and fetched separately.
/// </summary>
public sealed class State_1_ShowStars : OpenState;
public sealed class State_1_ShowPvp : OpenState;
public sealed class State_2_UpdateXp : UpdateXpState;
public sealed class State_3_ShowCampaignLoot : LootState
{
    public State_3_ShowCampaignLoot() => SecondsBetweenLootShowing = 0.12f;
}

public sealed class State_4_ShowLightningVictory : PassingState;
public sealed class State_4_1_ShowEventProgress : BarState;
public sealed class State_5_ShowButtons : ButtonsState;

public sealed partial class BattleEndScreen
{
    /// <summary>
    /// These are null until Build has run. The headlines are arrays because ShowContainer switches
    /// each group as a whole.
    /// </summary>
    internal SceneObject[] VictoryContainers = null!, LightningVictoryContainers = null!, PvpVictoryContainters = null!, DefeatContainers = null!, EliteSkullObjects = null!;
    internal SceneObject FriendlyMatchContainer = null!, DefeatTipsGroup = null!;
    internal RectTransform DefeatTipsContainer = null!;
    internal WhereToFindLocationWidget DefeatTipTemplate = null!;
    internal BattleEndScreenPvpRewardWidget BattleEndScreenPvpRewardWidget = null!;
    internal BattleEndCampaignEventsProgressBarSection CampaignEventsProgressBarSection = null!;
    internal CampaignTokens CampaignTokens = null!;
    internal Button RetryButton = null!, RetryWithoutCostButton = null!, ContinueButton = null!, InfoButton = null!;
    internal Localize RetryButtonLocalizedText = null!;
    internal TextLabel RetryStaminaAmount = null!;
    internal ImageDisabler RetryWithoutCostButtonImageDisabler = null!;
    internal ConnectivityChecker RetryWithoutCostButtonConnectivityChecker = null!;

    protected override void Build()
    {
        VictoryContainers = [BuildHeadline("UI/BattleEndScreen_Victory", "gold")];
        LightningVictoryContainers = [BuildHeadline("UI/BattleEndScreen_LightningVictory", "gold")];
        PvpVictoryContainters = [BuildHeadline("UI/BattleEndScreen_Victory", "gold")];
        DefeatContainers = BuildDefeat();
        // The button and the crown hang on the headline's parent, so the headlines must exist
        // first, and hiding the victory headline doesn't hide them.
        InfoButton = BuildInfoButton(VictoryContainers[0].Transform.Parent!, HandleOnInfoButtonTapped);
        EliteSkullObjects = [Sign("crown", "violet+30", VictoryContainers[0].Transform.Parent!, Align.UpperLeft, 20, -16, 76).SceneObject];
        BuildStars();
        FriendlyMatchContainer = BuildSubtitle("UI/BattleEndScreen_FriendlyMatch").SceneObject;
        BattleEndScreenPvpRewardWidget = BattleEndScreenPvpRewardWidget.Create(BuildSection("Opponent"), Inner);
        // The section's frame belongs to the widget, so that both are shown and hidden together.
        CampaignEventsProgressBarSection = BattleEndCampaignEventsProgressBarSection.Create(BuildSection("EventProgress"), Inner);
        BuildHeroes();
        BuildLightningVictoryReward(BuildRewards(), HandleOnLightningVictoryTapped);

        var tips = BuildSection("Tips", "UI/BattleEndScreen_Tips");
        (DefeatTipsGroup, DefeatTipsContainer) = (tips.SceneObject, tips.RectTransform);
        DefeatTipTemplate = PoolableWidget.CreateTemplate<WhereToFindLocationWidget>(this, Inner, 112);
        CampaignTokens = CampaignTokens.Create(ContentLayoutGroup, Inner);

        // The label is kept because ShowRetryButton changes its text with the stars earned.
        RetryButton = BuildButton("Retry", "button", "UI/BattleEndScreen_Retry", HandleOnRetryTapped, out RetryButtonLocalizedText);
        // Zero is only a start value, which ShowRetryButton replaces by the real cost.
        RetryStaminaAmount = Cost(RetryButton, KalnClient.Cost.Energy(0));
        // Both retry buttons share one handler, which tells the cases apart by the type of the
        // battle.
        RetryWithoutCostButton = BuildButton("RetryWithoutCost", "button", "UI/BattleEndScreen_PlayAgain", HandleOnRetryTapped, out _);
        RetryWithoutCostButtonImageDisabler = RetryWithoutCostButton.SceneObject.Add<ImageDisabler>();
        RetryWithoutCostButtonConnectivityChecker = RetryWithoutCostButton.SceneObject.Add<ConnectivityChecker>();
        ContinueButton = BuildButton("Continue", "button.primary", "UI/BattleEndScreen_Continue", HandleOnBackToMapTapped, out _);

        // Stars count from 0, so StarBegins of the maximum is when a star after the last would
        // begin. The three cues are written out singly, so another number of stars needs its own
        // cue and handler.
        AddState<State_1_ShowStars>(StarBegins(CampaignProgression.MAX_STARS), PoseStars,
            (StarBegins(0), nameof(HandleOnStar0StartedFlyingIn)), (StarBegins(1), nameof(HandleOnStar1StartedFlyingIn)), (StarBegins(2), nameof(HandleOnStar2StartedFlyingIn)));
        AddState<State_1_ShowPvp>(0.5f, PoseOpening);
        AddState<State_2_UpdateXp>(0.2f);
        AddState<State_3_ShowCampaignLoot>(0.2f);
        AddState<State_4_ShowLightningVictory>(0.6f, PoseLightningVictory);
        AddState<State_4_1_ShowEventProgress>(0.2f);
        AddState<State_5_ShowButtons>(0.3f, PoseButtons);
    }
}
