/*
 * Shows rewards, chests and draft choices on the screens and popups of menus. Reward lists go
 * through ShowRewardSequence, which filters them and either lets resources fly to their counters
 * at once or passes them to ShowRewards, which picks the summary popup or the chest screen. Steps
 * are chained by callbacks: the next one starts when a screen has finished hiding, so a dropped
 * callback stops the chain. Drafts share _afterDrafts and _isDrafting, so that a call made during
 * a choice joins the running one. The extension classes build the flying triggers and attach
 * optional callbacks.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

public sealed partial class ViewCommandExecutor
{
    /// <summary>
    /// Extension methods need a written receiver, so calls such as
    /// QueueManualAnimationTriggeringOfAllRewardResources go through this reference.
    /// </summary>
    private IViewCommandExecutor Self => this;

    // Lists of rewards

    public void ShowGenericRewardSequence(List<Reward> rewards, Transform? rewardsPivot, GenericRewardStyle style, Action? onFinish, bool checkForDraftRewards) =>
        ShowRewardSequence(rewards, null, rewardsPivot, style, onFinish, checkForDraftRewards);

    /// <summary>
    /// For callers that have already queued the triggers: a list that is not null is used as it is,
    /// and nothing is queued a second time.
    /// </summary>
    public void ShowGenericRewardSequence(
        List<Reward> rewards, List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)> allRewardsAnimationTriggers, Transform? rewardsPivot,
        GenericRewardStyle style, Action? onFinish, bool checkForDraftRewards) =>
        ShowRewardSequence(rewards, allRewardsAnimationTriggers, rewardsPivot, style, onFinish, checkForDraftRewards);

    /// <summary>
    /// OfType also drops null entries, so the sequence gets only real rewards.
    /// </summary>
    public void ShowGenericRewardSequence(List<LootReward> rewards, Transform? rewardsPivot, GenericRewardStyle genericRewardStyle, Action? onFinish, bool checkForDraftRewards) =>
        ShowRewardSequence([.. rewards.IterateOverRewards().OfType<Reward>()], null, rewardsPivot, genericRewardStyle, onFinish, checkForDraftRewards);

    /// <summary>
    /// Unlike the sequence, this neither filters unknown rewards nor starts unlock sequences
    /// afterwards; what follows is up to the given callbacks.
    /// </summary>
    public void ShowGenericRewardPopup(List<LootReward> rewards, GenericRewardStyle style, ScreenVisibilityCallbacks? screenVisibilityCallbacks) =>
        ShowRewards(rewards, null, style, screenVisibilityCallbacks);

    public void ShowGenericRewardPopup(
        List<LootReward> rewards, List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)> allRewardsAnimationTriggers, GenericRewardStyle style,
        ScreenVisibilityCallbacks? screenVisibilityCallbacks) =>
        ShowRewards(rewards, allRewardsAnimationTriggers, style, screenVisibilityCallbacks);

    /// <summary>
    /// Decides between three ways: pending drafts, resources flying without any screen, or a screen
    /// followed by the unlock sequences. In each of them onFinish is passed on or called, so
    /// callers can chain on it.
    /// </summary>
    private void ShowRewardSequence(
        List<Reward> rewards, List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)>? triggers, Transform? pivot, GenericRewardStyle style, Action? onFinish,
        bool checkForDraftRewards)
    {
        // Rewards that are only drafts have nothing to show yet. The draft flow takes over
        // onFinish and calls it when no choice is left.
        if (checkForDraftRewards && rewards.ContainsOnlyDraftRewards(menus.Player.LootProgression))
        {
            ShowIfNeededPendingDrafts(showMessageFirst: false, onFinish);
            return;
        }
        // The removals below change the list, so they work on a copy and leave the caller's list
        // alone.
        List<Reward> shown = [.. rewards];
        if (style == GenericRewardStyle.ShowSequenceForAllRewards) shown.RemoveUnknownRewardsOrSubscriptionsButNotBattlePass();
        else shown.RemoveUnknownRewardsOrSubscriptions();
        // TrueForAll also holds for an empty list. If nothing is left after filtering and no
        // triggers were given, no screen opens and onFinish runs at once.
        if (style != GenericRewardStyle.ShowSequenceForAllRewards && shown.TrueForAll(it => it.IsResourceBarReward()))
        {
            triggers ??= Self.QueueManualAnimationTriggeringOfAllRewardResources(shown);
            // One missing counter is enough to list everything. With gold that has a visible
            // counter and gems that have none, both go to the summary, which gets the same
            // triggers so that the gold is not queued twice.
            if (triggers.TrueForAll(it => it.Trigger != null))
            {
                // The tapped object may have been destroyed with the sold product.
                var from = pivot != null && pivot is RectTransform place && place.GetInParents<Canvas>(inactive: true) != null ? place.OnScreen().Center : Display.Size / 2;
                // The flights are only started here; onFinish below does not wait for them to
                // land.
                foreach (var (trigger, _) in triggers) trigger!.Execute(new(from.X, from.Y, 0));
                onFinish?.Invoke();
                return;
            }
            // Gains that can't fly to a counter have to be listed.
            style = GenericRewardStyle.ShowSummaryOnly;
        }
        // Heroes or other unlocks that came with the rewards are shown after the screen has
        // closed, and only then does onFinish get its turn.
        ShowRewards([.. shown.Select(it => new LootReward { Reward = it })], triggers, style, new()
        {
            OnOneShotFinishedHiding = _ => Self.ShowAdditionalUnlockSequencesIfNeeded(onFinish, ResourceCategory.PendingHeroUnlocks, true, checkForDraftRewards),
        });
    }

    /// <summary>
    /// Callbacks are added before Show in both branches, so that events raised while Show is
    /// running reach them too.
    /// </summary>
    private void ShowRewards(
        List<LootReward> rewards, List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)>? triggers, GenericRewardStyle style, ScreenVisibilityCallbacks? callbacks)
    {
        if (style == GenericRewardStyle.ShowSummaryOnly)
        {
            var popup = menus.rewardPopup.Get()!;
            popup.AddCallbacks(callbacks);
            // Null means that nobody has queued triggers yet, so it is done here. An empty list
            // means that nothing is left to fly, and it stays empty.
            popup.Show(rewards, triggers: triggers ?? Self.QueueManualAnimationTriggeringOfAllRewardResources(rewards.IterateOverRewards().OfType<Reward>()));
            return;
        }
        var screen = menus.chestScreen.Get()!;
        screen.AddCallbacks(callbacks);
        // Only the portal style asks for the hero unlock screen; the other styles that get here
        // share one look and differ at most in skipping the summary.
        var look = style == GenericRewardStyle.SummoningPortal ? KalnChestScreen.Style.NoChestShowRewardsOnlyAndUseHeroUnlockScreen : KalnChestScreen.Style.NoChestShowRewardsOnly;
        if (triggers != null) screen.Show(rewards, triggers, look, style == GenericRewardStyle.SkipSummary);
        else screen.Show(rewards, look, style == GenericRewardStyle.SkipSummary);
    }

    /// <summary>
    /// Splits the rewards in three: known ones with a visible counter fly there, known ones without
    /// a counter are named in a flyout at source, and surprises open the reward screen. With a
    /// surprise, onTaken runs once that screen is showing and the rest follows after it has hidden;
    /// otherwise everything runs at once.
    /// </summary>
    public void GiveInPlace(List<LootReward> rewards, IReadOnlyList<PossibleReward> announced, RectTransform? source, Action onTaken, Action goOn)
    {
        // Comparing with false also drops entries whose Reward is null, which the later steps rely
        // on when they use Reward without a check.
        List<LootReward> given = [.. rewards.Where(it => it.Reward?.IsUnknownOrHidden() == false)];
        // Only known rewards are queued, and entries without a visible counter are removed. A
        // surprise is therefore shown on the screen even if its counter is visible.
        var triggers = Self.QueueManualAnimationTriggeringOfAllRewardResources(given.Where(IsKnown).Select(it => it.Reward!)).FindAll(it => it.Trigger != null);
        // Taken before onTaken, as refilling the page may move or remove the source before the
        // gains fly.
        var from = source != null ? source.OnScreen().Center : Display.Size / 2;
        // A lookup gives an empty sequence for a missing key, so both halves can be read without a
        // check.
        var uncounted = given.FindAll(it => !triggers.Exists(counted => counted.Reward == it.Reward)).ToLookup(IsKnown);
        if (uncounted[false].Any())
        {
            ShowGenericRewardPopup([.. uncounted[false]], GenericRewardStyle.Normal, new()
            {
                OnOneShotFinishedShowing = _ => onTaken(),
                OnOneShotFinishedHiding = _ =>
                {
                    NameOthers();
                    Finish();
                },
            });
            return;
        }
        // That comes first, as the control may be elsewhere when the page is filled again.
        NameOthers();
        onTaken();
        Finish();

        // What is known and has no counter.
        void NameOthers()
        {
            // Without a source there is no place for the flyout, and these rewards are not named.
            if (uncounted[true].Any() && source != null) menus.FlyoutManager.ShowGenericNonLocaMessage(string.Join(" · ", uncounted[true].Select(Name)), source.SceneObject);
        }

        void Finish()
        {
            // goOn is handed over before the triggers run, so it must not rely on the gains having
            // reached their counters.
            GoOnAfterUnlocks(goOn);
            foreach (var (trigger, _) in triggers) trigger!.Execute(new(from, 0));
        }

        string Name(LootReward it) => $"+{Numbers.Write(it.Reward!.Amount)} {KalnLocalization.Ui.DropChanceRewardTitleTranslation(it.Reward, it.Reward.Amount, menus.Player)}";

        // Known means that the player could read beforehand what would come: pass and event
        // points, or a kind announced without probability, with a fixed amount and not as a drop
        // table. An announced fixed 50 gold makes gold known, while 10 to 20 gold does not. The
        // amounts themselves are not compared.
        bool IsKnown(LootReward it) => it.Reward!.IsBattlePassXp() || it.Reward!.IsSeasonalEventXp()
            || announced.Any(told => !told.HasProbability && !told.IsAmountVariable && told.Reward?.IsDropTable() == false && told.Reward.IsSameKind(it.Reward));
    }

    // Chests

    public void ShowChestUnlock(ChestId chestId, List<LootReward> rewards, KalnChestScreen.Style style, ScreenVisibilityCallbacks? screenVisibilityCallbacks) =>
        ShowChestUnlock(chestId, menus.Player.productsProgression.GetPlayerFacingChestTier(chestId), rewards, style, screenVisibilityCallbacks);

    /// <summary>
    /// Looks up type and name of the chest by its id; the tier is taken as given, even if the
    /// progression would name another.
    /// </summary>
    public void ShowChestUnlock(ChestId chestId, int chestTier, List<LootReward> rewards, KalnChestScreen.Style style, ScreenVisibilityCallbacks? screenVisibilityCallbacks)
    {
        var products = menus.Player.productsProgression;
        ShowChestUnlock(products.GetChestType(chestId), products.GetChestNameLocalizationTerm(chestId), chestTier, rewards, style, screenVisibilityCallbacks);
    }

    public void ShowChestUnlock(
        string? chestType, string chestNameLocalizationTerm, int chestTier, List<LootReward> rewards, KalnChestScreen.Style style,
        ScreenVisibilityCallbacks? screenVisibilityCallbacks)
    {
        var screen = menus.chestScreen.Get()!;
        screen.AddCallbacks(screenVisibilityCallbacks);
        screen.Show(chestType, chestNameLocalizationTerm, chestTier, rewards, style);
    }

    /// <summary>
    /// Here the rewards are not known yet. The screen gets the function instead of a list, so the
    /// caller can leave claiming to onOpenChest.
    /// </summary>
    public void ShowChestUnlock(
        string? chestType, string chestNameLocalizationTerm, int chestTier, Func<List<LootReward>> onOpenChest, KalnChestScreen.Style style,
        ScreenVisibilityCallbacks? screenVisibilityCallbacks)
    {
        var screen = menus.chestScreen.Get()!;
        screen.AddCallbacks(screenVisibilityCallbacks);
        screen.Show(chestType, chestNameLocalizationTerm, chestTier, onOpenChest, style);
    }

    /// <summary>
    /// A tier of 0 or less counts as not given and is replaced by the one of the progression.
    /// </summary>
    public void ShowGenericChestContentPopup(ChestId chestId, int chestTier, ProductCost? productCost) =>
        ShowChestContent(new ChestTiers(chestId, productCost!), chestTier > 0 ? chestTier : menus.Player.productsProgression.GetPlayerFacingChestTier(chestId));

    public void ShowGenericChestContentPopup(IChestTiers chestTiers) => ShowChestContent(chestTiers, GetTierInLadder(menus.Player.productsProgression, chestTiers.Chests, chestTiers.TierIndex));
    public void ShowQuestLevelUpChestContentPopup(IChestTiers chestTiers) => ShowGenericChestContentPopup(chestTiers);

    /// <summary>
    /// The tier of a chest is its place in the ladder. If the chest grows with the player or appears several times, the tier does not follow from the place, and that of the shop may differ.
    /// </summary>
    internal static int GetTierInLadder(IProductProgression products, List<ChestTierData> chests, int place)
    {
        // A place without a chest is returned unchanged.
        if (chests.ElementAtOrDefault(place) is not { ChestId: var chest }) return place;
        var own = products.GetPlayerFacingChestTier(chest);
        // The chest's own tier wins if it is above 0. If it is 0, a chest at place 2 among three
        // different ones gets 2, but a chest that is alone or listed twice keeps 0, as its place
        // says nothing about it.
        return own > 0 || chests.Count == 1 || chests.Count(it => it.ChestId == chest) > 1 ? own : place;
    }

    /// <summary>
    /// Name, type and possible contents come from the present chest of chestTiers, while the tier
    /// is only passed through from the caller.
    /// </summary>
    private void ShowChestContent(IChestTiers chestTiers, int tier)
    {
        // Without a present tier all chests have been sold.
        if (chestTiers.CurrentChestTierData is not { ChestId: var chest }) return;
        var products = menus.Player.productsProgression;
        menus.genericChestContentPopup.Get()!.Show(products.GetChestNameLocalizationTerm(chest), products.GetChestType(chest), products.GetPossibleChestRewards(chest), chestTiers, tier);
    }

    // Delayed rewards

    /// <summary>Shows the direct rewards first, and then one chest after the other.</summary>
    public void ShowDelayedRewards(DelayedRewards delayedRewards, Action? onFinish)
    {
        // Everything is claimed before the first screen opens, so the screens below only show what
        // the player already owns.
        var (rewards, chests) = menus.Player.productsProgression.ClaimDelayedRewards(delayedRewards);
        // The milestone style rules out the shortcut of flying resources, so that these rewards
        // get the full sequence.
        var style = delayedRewards.source == DelayedRewardsSource.LoyaltyProgramMilestoneReward ? GenericRewardStyle.ShowSequenceForAllRewards : GenericRewardStyle.Normal;
        ShowRewardSequence(rewards.ResultAfterHeroUnlockConversion, null, null, style, () => ShowChest(0), checkForDraftRewards: true);

        // Calls itself through the callbacks. With two chests, index 0 and 1 each open one, and
        // index 2 reaches the count and calls onFinish.
        void ShowChest(int index)
        {
            if (index >= chests.Count)
            {
                onFinish?.Invoke();
                return;
            }
            ShowChestUnlock(chests[index].ChestId, chests[index].Rewards, KalnChestScreen.Style.ShowChestImmediatelyAndOpenAutomatically, new()
            {
                OnOneShotFinishedHiding = _ => Self.ShowAdditionalUnlockSequencesIfNeeded(() => ShowChest(index + 1), ResourceCategory.PendingHeroUnlocks, true, true),
            });
        }
    }

    // Rewards to choose from

    private readonly List<Action> _afterDrafts = [];
    /// <summary>
    /// True from finding a pending draft until none is left. It is not enough by itself: if neither
    /// the draft screen nor the chest screen is shown any more, a new call starts over instead of
    /// waiting for an end that may not come.
    /// </summary>
    private bool _isDrafting;

    /// <summary>Lets the player choose until no choice is left, and then lists the chosen rewards.</summary>
    /// <param name="postAction">Called in any case, when no choice is left.</param>
    public void ShowIfNeededPendingDrafts(bool showMessageFirst, Action? postAction)
    {
        // Stored before the early return, so that the action of a joining call is run by the flow
        // already under way.
        if (postAction != null) _afterDrafts.Add(postAction);
        // While the player is choosing, a further call only waits for the end.
        if (_isDrafting && (IsShown(menus.draftRewardsScreen) || IsShown(menus.chestScreen))) return;
        // Shared by the local functions below, so it collects the rewards of all rounds of this
        // call.
        List<Reward> claimed = [];
        Next();

        void Next()
        {
            _isDrafting = menus.Player.LootProgression.HasPendingDraft();
            if (_isDrafting && menus.Player.LootProgression.GetNextPendingDraft() is { } draft)
            {
                // This is asked in each round, so the message comes before every draft and not
                // just before the first.
                if (showMessageFirst) Self.ShowSimpleMessagePopup("UI/DraftRewardDelayed_Arrived_Description", () => Choose(draft));
                else Choose(draft);
                return;
            }
            _isDrafting = false;
            // Copied and cleared before any action runs, because an action may start new drafts
            // and add to the list. Such additions belong to the next round.
            var after = _afterDrafts.ToArray();
            _afterDrafts.Clear();
            // Only the list is shown, as resources have already flown to their counters.
            if (claimed.Count > 0) ShowRewardSequence(claimed, [], null, GenericRewardStyle.ShowSummaryOnly, GoOn, checkForDraftRewards: false);
            else GoOn();

            void GoOn()
            {
                foreach (var action in after) action();
            }
        }

        // Next runs only after the rewards of this choice have been shown, so two drafts of one
        // flow never overlap.
        void Choose(PendingDraftReward draft) => ShowDraftRewards(draft, rewards =>
        {
            claimed.AddRange(rewards);
            Next();
        });
    }

    /// <summary>
    /// The draft is claimed when the player confirms an index, and then shown without a summary.
    /// onFinish gets the rewards after hero conversion, which may differ from those offered.
    /// </summary>
    public void ShowDraftRewards(PendingDraftReward pendingDraftReward, Action<List<Reward>>? onFinish) => ShowDraftRewardsScreen(pendingDraftReward, index =>
    {
        var rewards = menus.Player.productsProgression.ClaimDraftRewards(pendingDraftReward, index).ResultAfterHeroUnlockConversion;
        ShowRewards(
            [.. rewards.Select(it => new LootReward { Reward = it })], null, GenericRewardStyle.SkipSummary, new() { OnOneShotFinishedHiding = _ => onFinish?.Invoke(rewards) });
    });

    /// <summary>
    /// Only asks for the choice and reports its index; claiming is left to onConfirmAction.
    /// </summary>
    public void ShowDraftRewardsScreen(PendingDraftReward pendingDraftReward, Action<int> onConfirmAction) =>
        menus.draftRewardsScreen.Get()!.Show([.. pendingDraftReward.Rewards.Select(Reward.ForRewardDto)], onConfirmAction, useTimelines: false);
}

/// <summary>
/// Builds the triggers that let gains fly. A null trigger says that there is no visible target, and
/// callers use it to fall back to a list or a flyout.
/// </summary>
public static class IViewCommandExecutorExtensions
{
    /// <summary>Leaves all gains that can fly out of their counters, or out of the page that counts such points.</summary>
    /// <returns>An entry for each of these rewards; the trigger is null when no counter is visible.</returns>
    public static List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)> QueueManualAnimationTriggeringOfAllRewardResources(
        this IViewCommandExecutor viewCommandExecutor, IEnumerable<Reward> rewards)
    {
        List<(ManualResourceAnimationTrigger?, Reward)> triggers = [];
        foreach (var reward in rewards)
        {
            // The first matching kind decides, so a reward gets at most one entry. Other kinds get
            // none: gold, a hero and pass points give two entries, so the result cannot be matched
            // to the input by index.
            if (reward.IsResourceBarReward()) triggers.Add((viewCommandExecutor.QueueManualAnimationTriggeringOfResourceToBar(reward), reward));
            else if (reward.IsBattlePassXp()) triggers.Add((viewCommandExecutor.QueueManualAnimationTriggeringOfBattlePassScreen(reward), reward));
            else if (reward.IsSeasonalEventXp()) triggers.Add((viewCommandExecutor.QueueManualAnimationTriggeringOfSeasonalEventScreen(reward), reward));
        }
        return triggers;
    }

    /// <summary>
    /// Null either when the reward belongs to no counter or when the call for its counter returns
    /// null.
    /// </summary>
    public static ManualResourceAnimationTrigger? QueueManualAnimationTriggeringOfResourceToBar(this IViewCommandExecutor viewCommandExecutor, Reward reward) =>
        reward.GetResourceBarContentType() is { } counter ? viewCommandExecutor.QueueManualAnimationTriggeringOfResourceToBar(counter, reward.Amount) : null;

    /// <summary>
    /// The points go to the visible screen's own animation method instead of a resource bar.
    /// </summary>
    public static ManualResourceAnimationTrigger? QueueManualAnimationTriggeringOfBattlePassScreen(this IViewCommandExecutor viewCommandExecutor, Reward reward) =>
        viewCommandExecutor.GetBattlePassScreenIfVisible() is { } screen ? new(ResourceBarContentType.Dust, reward.Amount, screen.AnimateBattlePassXp) : null;

    /// <summary>
    /// Works like the one for the battle pass, with the page of the seasonal event as target.
    /// </summary>
    public static ManualResourceAnimationTrigger? QueueManualAnimationTriggeringOfSeasonalEventScreen(this IViewCommandExecutor viewCommandExecutor, Reward reward) =>
        viewCommandExecutor.GetSeasonalEventScreenIfVisible() is { } screen ? new(ResourceBarContentType.Dust, reward.Amount, screen.AnimateSeasonalEventXp) : null;
}

public static class IScreenVisibilityExtensions
{
    /// <summary>
    /// A null set, or a null member in it, subscribes nothing. The subscriptions are one-shot, so
    /// they have to be added again for each showing.
    /// </summary>
    public static void AddCallbacks(this IScreenVisibility screen, ScreenVisibilityCallbacks? callbacks)
    {
        if (callbacks?.OnOneShotFinishedHiding is { } finishedHiding) screen.SubscribeOneShotToFinishedHiding(finishedHiding);
        if (callbacks?.OnOneShotStartedHiding is { } startedHiding) screen.SubscribeOneShotToStartedHiding(startedHiding);
        if (callbacks?.OnOneShotFinishedShowing is { } finishedShowing) screen.SubscribeOneShotToFinishedShowing(finishedShowing);
    }
}
