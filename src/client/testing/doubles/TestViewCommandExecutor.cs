/*
 * Answers the commands with which pages open popups, claim rewards and go elsewhere, without
 * opening anything. A command whose name ends with FromQuestQuickLinksPopup returns true before
 * any lookup; others go through TestDouble to a method here, then to a field with the command's
 * name, then to the refused names. Fields hold what a scene wants to watch or replace. Methods
 * step in where a field's name or arguments differ from the command's, or where a result or
 * callback is due. Fields are found by name at run time, so renaming one can cut off its command
 * without a compile error.
 */
using System.Reflection;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Stands in for all ways through the game: no page opens, and callers that wait for an end are called at once.</summary>
[Refuses("StartLiveEventSurvivalBattle ShowSurvivalBattlePreviewPopup ShowSurvivalBattleInfoPopup ShowCampaignEventPreviewPopup RaidCampaignEventLocation "
    + "GoToCampaignEventBattlePreviewPopupFromFindUpgradePopup ShowGuildWarsScreen ShowGuildWarsBattlefieldSelectionPopup ShowGuildWarsWelcomePopupIfNecessary "
    + "ShowGuildWarWipeOutPopupIfNecessary ShowGuildWarsWarStatusPopup ShowGuildWarsEndOfWarRewardPopup ShowGuildWarsEndOfSeasonRewardPopup RaidMachinesOfWarEventLocation "
    + "ShowMachinesOfWarEventBattlePreviewPopup ShowMachinesOfWarApplyEnhancementPopup TryClaimMachinesOfWarCampaignChests GetSeasonalEventScreenIfVisible "
    + "ShowSeasonalEventEndOfWeekRewardPopup ClaimSeasonalEventTierReward FetchAndPlayReplay RedeemPromoCode ShowLoadingPopupWithTimeout ShowEditAvatar ResetUnit PreviewResetUnit "
    + "ShowUnitResetSuccessPopup ShowGuildLevelInspectPopup ShowGuildCommunityRewardsPopup ClaimGuildCommunityRewards ClaimGuildQuest AnimateShowSyncPvpOpeningSequence "
    + "SyncPvpGameStartCompleted ShowFindSyncPvpEventMatchPopup OpenDiscord OpenFacebook OpenUrl ContactCustomerSupport ShowTermsOfService ShowPrivacyPolicy ShowPrivacySettings ShowTabs "
    + "HideTabs ShowSimpleMessagePopup ShowGenericMessagePopup CloseGenericMessagePopup ShowCraftResourcesPopup ShowFindIngredientUpgradePopup ShowSingleOfferInterstitialPopup "
    + "ShowDetailedLegendaryEventWaveInfoPopup ShowHeroProgressionInfoPopup ExecuteOnRedemptionPlayWithResourceTapped GetBattlePassScreenIfVisible "
    + "ShowBattlePassPremiumPopup ClaimBattlePassReward ClaimTieredProgressReward ForceHideGridOverlay ShowCampaignBattlePreviewPopup ShowDelayedRewards ShowWelcomeBackIntroPopup "
    + "ShowWelcomeBackOutroPopup RefreshHDS ShowAdForPurchase ExecuteAdReplaceShopMerchantOffers")]
public class TestViewCommandExecutor : TestDouble<IViewCommandExecutor>
{
    // Both lengths are inclusive. Each sent chat message gets the same MessageId, so two messages
    // in one scene share the id 1.
    private const int ShortestName = 3, LongestName = 10, MessageId = 1;

    // While one of these is null, a command that the lookup leads to it gets the placeholder's
    // default answer and is not refused, because the lookup stops at a field that exists.
    public Action? _ToStore, _ToCollection, _ToSocial, _ToBattle, _ToHome, _ToCampaign, _ToPvp, _ToWaves, _ToGuildBoss, _ToTreasureBeach, _ToQuests, _ToInventory, _ShowResourceBar, _HideResourceBar, _HideLoadingPopup,
        _ShowGuildCreatePopup, _ShowLeaveGuildPopup, _ShowGuildWarsBattlePreviewPopup, _ClaimDailyLoginBonus, _ClaimQuestLevelUp, _ClaimWavesLevelUp;
    // The lookup passes a delegate the command's leading arguments, as many as it declares. Its
    // parameters must therefore match the command's from the first on; a wrong type shows only
    // when the command is called.
    public Action<string>? _EvolveUnit, _PromoteUnit, _ShowGuildMemberEditPopup, _ShowGuildDetailsPopupForSuggestedGuild, _ShowGuildMemberDemotionConfirmationPopup, _ShowGuildMemberKickOutConfirmationPopup,
        _ShowGuildMemberPromotionConfirmationPopup;
    public Action<string, int>? _ApplyUnitUpgrade;
    public Action<string, string>? _ConsumeXpBook;
    public Action<string, bool>? _UpgradeUnitAbility;
    public Action<string, Action<string>>? _ShowCountryPickerScreen, _ShowEmblemPickerScreen;
    public Action<IUnitModel, KalnMeta.UnitAbility>? _ShowAbilityPopup;
    public Action<IUnitModel, UnitUpgrade>? _ShowApplyUnitUpgradePopup;
    public Action<string, string, AvatarData>? _PublicProfile;
    // Must not be null, as ShowAdditionalUnlockSequencesIfNeeded calls it unchecked. A replacement
    // has to call postAction itself, or the caller's next step does not run.
    public Action<Action?> _ShowIfNeededUnlockedUnitScreen = postAction => postAction?.Invoke();
    // Goes straight to onFinish and leaves the queue of units as it is.
    public Action<Queue<ShowUnlockUnitScreenCommand.UnitInfo>, Action?> _ShowUnlockUnitScreen = (_, onFinish) => onFinish?.Invoke();
    public Action<IItemModel>? _UpgradeItem;
    public Action<Dictionary<ItemInventoryId, int>, Action?, Action?>? _BurnItemsWithConfirmation;
    public Action<IItemModel, Action?, Action<IItemModel?>?>? _AscendItemsWithConfirmation;
    public Action<OfferThatNeedsToBeShown>? _TrackOfferWasSeen;
    public Action<GuildStateUpdate>? _CreateGuild;
    public Action<Action<List<DisplayableGuild>>>? _ListGuilds;
    public Action<string, Action<GuildState?, string?, Error?>>? _ViewGuild;
    // The task is already completed, so a caller that awaits it goes on at once.
    public Func<Task> _ShowPvpSeasonEndPopup = () => Task.CompletedTask;
    public Action<IPvpDuelScreen>? _ShowPvpTierRewardCommand;
    public Action<IQuestModel>? _ClaimQuest;
    public Action<ILegendaryEventEncounterModel>? _ShowLegendaryEventBattlePreviewPopup;
    public Action<string, Action?, bool>? _ShowMessagePopup2;
    // The caller gets a new trigger with its own type and amount, so an amount of 5 comes back as
    // 5, and with null as the third value.
    public Func<ResourceBarContentType, int, ManualResourceAnimationTrigger?> _QueueManualAnimationTriggeringOfResourceToBar = (type, amount) => new(type, amount, null);
    public Action<AchievementId, Transform, Action<IAchievementMilestoneModel>, bool>? _ClaimAchievement;
    // The refusal sits in the delegate because the attribute's list has no effect on a command
    // that has a field. A scene that claims such a reward must set its own delegate first.
    public Action<LiveEventComponentUuid, Transform?, Action?, Action<bool>?> _ClaimNextTieredProgressReward = (_, _, _, _) => throw new NotImplementedException();
    public Action _ExecuteOnRedemptionPlayWithAdTapped = () => throw new NotImplementedException();
    // This field and the next three are numbered because a field is found by name alone, which
    // cannot tell the overloads of ShowChestUnlock apart. The methods with that name are chosen by
    // parameter types and call the field that belongs to them.
    public Action<string?, string, int, List<LootReward>, KalnChestScreen.Style, ScreenVisibilityCallbacks?>? _ShowChestUnlock1;
    public Action<string?, string, int, Func<List<LootReward>>, KalnChestScreen.Style, ScreenVisibilityCallbacks?>? _ShowChestUnlock2;
    public Action<ChestId, List<LootReward>, KalnChestScreen.Style, ScreenVisibilityCallbacks?>? _ShowChestUnlock3;
    public Action<ChestId, int, List<LootReward>, KalnChestScreen.Style, ScreenVisibilityCallbacks?>? _ShowChestUnlock4;
    public Action<List<LootReward>, GenericRewardStyle, ScreenVisibilityCallbacks?>? _ShowGenericRewardPopup;

    /// <summary>For scenes only; these fields answer no operation.</summary>
    public Action? _CheatUnlockPremiumBattlePass = () => { }, _ShowGuildDetailsPopupMyGuild = () => { }, _ShowQuestPopup;
    public Action<int, CampaignType> _RaidAgainLocation = (_, _) => { };
    public Action<string, bool> _ShowLoadingPopup = (_, _) => { };

    // The fields have other names than the tab commands, so this method and those after it make
    // the link. The flag is dropped, and a null field means that nothing happens.
    public void ToStoreTab(bool _) => _ToStore?.Invoke();
    public void ToHeroCollectionTab() => _ToCollection?.Invoke();
    public void ToGuildTab() => _ToSocial?.Invoke();
    public void ToBattleTab() => _ToBattle?.Invoke();
    public void ToInventoryTab() => _ToInventory?.Invoke();
    public void ToCampaignOrShowFlyoutIfDlcNotDownloadedYet() => _ToCampaign?.Invoke();

    public void ShowPlayerProfilePopup(string userId, string name, AvatarData avatar) => _PublicProfile?.Invoke(userId, name, avatar);
    // Unpacks the encounter and calls the other overload, so _PublicProfile sees both. A null id
    // or name is passed on, but opponentProgressionData must be there, since its avatar is read.
    public void ShowPlayerProfilePopup(PvpEncounter encounter) => ShowPlayerProfilePopup(encounter.opponentId!, encounter.opponentName!, encounter.opponentProgressionData.avatar);
    public void ShowMessagePopup(string text, Action? onConfirm, bool showCancel) => _ShowMessagePopup2?.Invoke(text, onConfirm, showCancel);
    public void ShowAdditionalUnlockSequencesIfNeeded(Action? postAction) => _ShowIfNeededUnlockedUnitScreen(postAction);
    // Without this empty method, the overload with triggers would reach _ShowGenericRewardPopup by
    // name. That delegate expects a GenericRewardStyle in second place and not a list, so the call
    // would fail.
    public void ShowGenericRewardPopup(List<LootReward> rewards, List<(ManualResourceAnimationTrigger?, Reward)> triggers) { }
    // Acts as if the player had accepted the preview at once.
    public Task<PopupResult> ShowPvpBattlePreviewPopup() => Task.FromResult(PopupResult.Accepted);
    // The length is taken without trimming: 2 characters give LengthOutOfRange, 3 and 10 give OK,
    // and 11 give LengthOutOfRange again. A null name throws.
    public ChangePlayerNameResult UpdatePlayerName(string name) => name.Length is >= ShortestName and <= LongestName ? ChangePlayerNameResult.OK : ChangePlayerNameResult.LengthOutOfRange;

    public void ShowChestUnlock(string? type, string name, int tier, List<LootReward> rewards, KalnChestScreen.Style style, ScreenVisibilityCallbacks? callbacks) =>
        _ShowChestUnlock1?.Invoke(type, name, tier, rewards, style, callbacks);
    // The function is handed on without being called, so the rewards are made only when the
    // scene's delegate asks for them.
    public void ShowChestUnlock(string? type, string name, int tier, Func<List<LootReward>> onOpenChest, KalnChestScreen.Style style, ScreenVisibilityCallbacks? callbacks) =>
        _ShowChestUnlock2?.Invoke(type, name, tier, onOpenChest, style, callbacks);
    public void ShowChestUnlock(ChestId id, List<LootReward> rewards, KalnChestScreen.Style style, ScreenVisibilityCallbacks? callbacks) => _ShowChestUnlock3?.Invoke(id, rewards, style, callbacks);
    public void ShowChestUnlock(ChestId id, int tier, List<LootReward> rewards, KalnChestScreen.Style style, ScreenVisibilityCallbacks? callbacks) =>
        _ShowChestUnlock4?.Invoke(id, tier, rewards, style, callbacks);

    // A method is needed although _UpgradeItem bears the command's name: an Action returns
    // nothing, so the caller would get null. The same object comes back, changed only if the
    // delegate changes it.
    public IItemModel UpgradeItem(IItemModel item)
    {
        _UpgradeItem?.Invoke(item);
        return item;
    }

    // Leaves out the source, which the lookup could not do, as it passes leading arguments without
    // gaps. Neither callback runs while the field is null.
    public void BurnItemsWithConfirmation(Dictionary<ItemInventoryId, int> items, BurnItemUiSource source, Action? onCancelled, Action? onBurned) => _BurnItemsWithConfirmation?.Invoke(items, onCancelled, onBurned);
    // onTimeout is not passed on, so a scene's delegate can end this only with onCancel or
    // onConfirm.
    public void AscendItemWithConfirmationCommand(IItemModel item, Action? onCancel, Action? onTimeout, Action<IItemModel?>? onConfirm) => _AscendItemsWithConfirmation?.Invoke(item, onCancel, onConfirm);

    // This callback and those of the next two methods are called unchecked and must not be null,
    // unlike the optional ones after them.
    public void FinishBattlePass(Action onFinish) => onFinish();
    // The widget and the transform are unused but must stay: a method fits only if its parameters
    // match the command's from the first on, and the callback comes third.
    public void ClaimHeroReleaseEventMilestoneReward(ResourceBarWidget widget, Transform from, Action onFinished) => onFinished();
    public void ClaimLegendaryEventTierReward(ResourceBarWidget widget, Transform from, Action onFinished) => onFinished();
    public void ShowRefillLinearHeroEventTokensWithGemsConfirmationPopup(Action? onRefillSuccessful) => onRefillSuccessful?.Invoke();
    public void ShowHonorYourHeroesPopupIfNecessary(Action? onFinished) => onFinished?.Invoke();

    public void ShowGuildDetailsPopup(string guildId) => _ShowGuildDetailsPopupForSuggestedGuild?.Invoke(guildId);
    // Reports the end at once and changes no guild data itself; promoting and demoting work the
    // same way.
    public void KickGuildMember(string guildId, string memberId, Action? onKickout) => onKickout?.Invoke();
    public void PromoteGuildMember(string memberId, Action? onPromote) => onPromote?.Invoke();
    public void DemoteGuildMember(string memberId, Action? onDemote) => onDemote?.Invoke();
    // A method without parameters fits the command whatever its arguments are.
    public bool AcceptJoinGuildRequestCommand() => true;
    public void SendGuildChatMessage(string message, Action<long?, Error?>? onSent) => onSent?.Invoke(MessageId, null);
    public void CreateGuildGiftRequest(RewardType type, string giftId, Action<Error?>? callback) => callback?.Invoke(null);
    // Reports no error and also no trigger, so the callback has to cope with null for both.
    public void DonateToGuildGiftRequest(string requestId, Action<Error?, ManualResourceAnimationTrigger?>? callback) => callback?.Invoke(null, null);

    public bool ShowLiveEventInterstitialPopupIfNecessary() => true;
    public bool ShowElderShopUnlockedPopupIfNecessary() => true;
    public bool ShowTimedRemindersIfNecessary() => true;

    /// <summary>All pages to which a quest leads can be opened.</summary>
    protected override object? Invoke(MethodInfo? method, object?[]? arguments) => method!.Name.EndsWith("FromQuestQuickLinksPopup", StringComparison.Ordinal) ? true : base.Invoke(method, arguments);
}
