/*
 * Manages the referral code, the player's referrer and the players referred. The state itself
 * lives in IReferralProgressionData; this class checks codes, talks to the server and passes
 * changes on. A state from the server goes through Sync, which stores it and then saves. Storing
 * it makes the data call OnNewStateReceived, which tells the subscribed listeners. Codes are shown
 * formatted but counted and sent unformatted.
 */
using KalnCore;

namespace KalnMeta;

public interface IReferralChangeListener
{
    /// <summary>
    /// Called once the new state has been stored, so the listener can read it from
    /// IReferralProgression.
    /// </summary>
    void HandleOnReferralStateChanged();
}

/// <summary>Players who came by the player's code, and the player's own referrer.</summary>
public interface IReferralProgression
{
    bool HasBeenReferred();
    ReferralPlayerInfo? ReferralParent { get; }
    List<ReferralPlayerInfo> ReferredFriends { get; }
    string? FormattedReferralCode { get; }
    CodeFormatter.CodeFormat CodeFormat { get; }
    string? GetFormattedCode(string? code);
    string GetUnformattedCode(string code);
    List<Reward> GetRewardsForMilestone(PlayerReferralMilestoneType type);
    ReferralCodeStatus IsValidCode(string code);

    /// <summary>Only a new player who is signed in somewhere may enter a code.</summary>
    ReferralSubmitAllowed IsAllowedToRegister(Platform platform);

    /// <param name="callback">Told whether it worked, and who has referred the player.</param>
    void RegisterInstallReferrer(string code, Platform platform, Action<bool, ReferralPlayerInfo?> callback);
    void FetchNewState();
    void RegisterStateChangedListener(IReferralChangeListener? listener);
    void UnregisterStateChangedListener(IReferralChangeListener? listener);
}

public class ReferralProgression : IReferralProgression
{
    private readonly IGameEventService _gameEventService;
    private readonly IReferralProgressionData _referralProgressionData;
    private readonly IUserProgressionSave _userProgressionSave;
    private readonly IGameServices _gameServices;
    private readonly IFeatureUnlocker _featureUnlocker;
    private readonly ILootProgression _lootProgression;
    private readonly Contract _contract;
    private readonly Publisher<IReferralChangeListener> _stateChangeListeners = new();

    public ReferralProgression(
        IReferralProgressionData referralProgressionData, GameConfigDto config, IUserProgressionSave userProgressionSave, IGameEventService gameEventService,
        IKalnLogger logger, IGameServices gameServices, IFeatureUnlocker featureUnlocker, ILootProgression lootProgression)
    {
        (_referralProgressionData, _userProgressionSave, _gameEventService) = (referralProgressionData, userProgressionSave, gameEventService);
        (_gameServices, _featureUnlocker, _lootProgression) = (gameServices, featureUnlocker, lootProgression);
        _contract = new("ReferralProgression", LogTopic.Referral, logger);
        UpdateConfig(config);
        // The data holds a single callback, so a second ReferralProgression on the same data would
        // take the notifications away from the first.
        referralProgressionData.RegisterOnNewState(OnNewStateReceived);
    }

    /// <summary>
    /// Called by the constructor, and to be called again when a new config comes, since the rewards
    /// of the milestones are looked up in what was passed last.
    /// </summary>
    public void UpdateConfig(GameConfigDto config) => _referralProgressionData.UpdateConfig(config.player.referralMilestones);

    public bool HasBeenReferred() => ReferralParent != null;
    public ReferralPlayerInfo? ReferralParent => _referralProgressionData.ReferralParent;
    public List<ReferralPlayerInfo> ReferredFriends => _referralProgressionData.ReferralChildren;
    public string? FormattedReferralCode => GetFormattedCode(_referralProgressionData.ReferralCode);
    public CodeFormatter.CodeFormat CodeFormat => _referralProgressionData.CodeFormat;
    public string? GetFormattedCode(string? code) => CodeFormatter.GetFormattedCode(code, CodeFormat);
    public string GetUnformattedCode(string code) => CodeFormatter.GetUnformattedCode(code, CodeFormat);

    /// <summary>
    /// Turns the reward names of the milestone into rewards. A name that yields no reward is left
    /// out, so the list can be shorter than the configured one, or empty.
    /// </summary>
    public List<Reward> GetRewardsForMilestone(PlayerReferralMilestoneType type) =>
    [
        .. _referralProgressionData.GetRewardsForMilestone(type)
            .Select(name => _lootProgression.CalculatePossibleReward(name, LootSource.Chest, null, null).Reward).OfType<Reward>(),
    ];

    /// <summary>
    /// Judges the code by its length without separators, then compares it with the player's own. Ok
    /// therefore doesn't mean that the code belongs to anybody; that shows when the server answers.
    /// </summary>
    public ReferralCodeStatus IsValidCode(string code)
    {
        int length = GetUnformattedCode(code).Length;
        if (length != CodeFormat.Length) return length < CodeFormat.Length ? ReferralCodeStatus.TooShort : ReferralCodeStatus.TooLong;
        // Both sides have gone through the same formatter, so it doesn't matter whether the player
        // typed the separators.
        return GetFormattedCode(code) == FormattedReferralCode ? ReferralCodeStatus.Own : ReferralCodeStatus.Ok;
    }

    /// <summary>
    /// The order of the checks matters. A player who has a referrer or has not unlocked referrals
    /// is turned down even in cheat mode, while cheat mode skips the sign-in that the platform
    /// would ask for.
    /// </summary>
    public ReferralSubmitAllowed IsAllowedToRegister(Platform platform)
    {
        if (HasBeenReferred()) return ReferralSubmitAllowed.No_AlreadyRegistered;
        if (!_featureUnlocker.HasUnlockedReferral()) return ReferralSubmitAllowed.No_NotUnlocked;
        if (_featureUnlocker.IsCheatModeEnabled()) return ReferralSubmitAllowed.Yes_Cheated;
        // A service that is missing counts as not connected. This account is enough on iOS, Google
        // and desktop alike; the first two also accept the platform's own service.
        bool hasAccount = _gameServices.VellIdService?.IsConnected() == true;
        return platform switch
        {
            Platform.IOS => hasAccount || _gameServices.GameCenterService?.IsConnected() == true ? ReferralSubmitAllowed.Yes : ReferralSubmitAllowed.No_GameCenter,
            Platform.GOOGLE => hasAccount || _gameServices.GooglePlayService?.IsConnected() == true ? ReferralSubmitAllowed.Yes : ReferralSubmitAllowed.No_GooglePlay,
            Platform.DESKTOP => hasAccount ? ReferralSubmitAllowed.Yes : ReferralSubmitAllowed.No_VellId,
            Platform.EDITOR => ReferralSubmitAllowed.Yes,
            _ => throw new ArgumentOutOfRangeException(nameof(platform)),
        };
    }

    /// <summary>
    /// When the player may not register or the length is wrong, the callback runs at once and
    /// nothing is sent. It gets no reason then; IsAllowedToRegister and IsValidCode can tell it.
    /// </summary>
    public void RegisterInstallReferrer(string code, Platform platform, Action<bool, ReferralPlayerInfo?> callback)
    {
        string plain = GetUnformattedCode(code);
        if (IsAllowedToRegister(platform) is not (ReferralSubmitAllowed.Yes or ReferralSubmitAllowed.Yes_Cheated) || plain.Length != CodeFormat.Length)
        {
            callback(false, null);
            return;
        }
        _gameEventService.RegisterInstallReferrer(plain, (answer, error) =>
        {
            // An answer without a referral state counts as a failure, even if there is no error.
            bool worked = error == null && answer?.referralDTO != null;
            // Must come before the callback, because ReferralParent is read from the state that is
            // stored here.
            if (worked) Sync(answer!.referralDTO!);
            callback(worked, worked ? ReferralParent : null);
        });
    }

    public void FetchNewState() => _gameEventService.FetchReferralState((answer, error) =>
    {
        if (_contract.Require(
            error == null, "Got server error when fetching referral state", StackDict.New("errorMessage", error?.message, "errorCode", error?.errorCode))) return;
        // Without a state in the answer, the stored one stays as it is and no listener is told.
        if (answer?.referralDTO != null) Sync(answer.referralDTO);
    });

    public void RegisterStateChangedListener(IReferralChangeListener? listener)
    {
        if (listener != null) _stateChangeListeners.Subscribe(listener);
    }

    public void UnregisterStateChangedListener(IReferralChangeListener? listener)
    {
        if (listener != null) _stateChangeListeners.Unsubscribe(listener);
    }

    private void Sync(ReferralStateDto state)
    {
        // The listeners run inside this call, so they are told before the state is saved.
        _referralProgressionData.SyncFromPlayerState(state);
        _userProgressionSave.Save(UserProgressionSaveType.All);
    }

    /// <summary>
    /// Runs whenever the data takes in a state, also when something other than this class has
    /// synced it.
    /// </summary>
    private void OnNewStateReceived()
    {
        foreach (IReferralChangeListener listener in _stateChangeListeners.IterateOverSubscribers()) listener.HandleOnReferralStateChanged();
    }
}
