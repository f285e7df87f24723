/*
 * Lets one reusable screen reveal how an attack on the boss went. Build creates the widgets and
 * one state component per step, Init then hands over the services, and Show fills everything for a
 * battle before it enters the first step. Each step passes the next one on as a callback, from the
 * headline over the health bar, experience and loot to the buttons. What later steps need, such as
 * the damage, waits in fields until then.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>
/// Each step has a type of its own, because ExitPreviousAndGetState finds the component by its
/// type. Build has to add a state for each of them.
/// </summary>
public sealed class GuildBoss_State_1_Open : OpenState;
public sealed class GuildBoss_State_2_UpdateHealthBar : BarState;
public sealed class GuildBoss_State_3_UpdateXp : UpdateXpState;
public sealed class GuildBoss_State_4_ShowLoot : LootState;
public sealed class GuildBoss_State_5_ShowButtons : ButtonsState;

/// <summary>The result of an attack on the guild's boss. The player can share a replay with the guild.</summary>
public sealed class GuildBossBattleEndScreen : ModeEndScreen
{
    internal Localize Title = null!, Subtitle = null!, GuildBossName = null!;
    internal GuildBossIngameHealthBar HealthBar = null!;
    /// <summary>
    /// Only a template; Show takes one pooled copy of it for each container.
    /// </summary>
    internal GuildEmblemWidget GuildEmblemWidget = null!;
    internal RectTransform[] GuildEmblemContainers = null!;
    internal SceneObject PostReplaySection = null!, ReplayPostedText = null!;
    internal OnlineOfflineButton PostReplayButton = null!;
    private Action? _onPostReplay;
    private int _damageDealt;
    private IAbstractStaminaProgression _tokenProgression = null!;

    protected override string LevelUpTextureName => "GuildBossBattleEndLevelUpEffect";

    /// <summary>
    /// Needs the health bar and the replay button, so Build must have run before.
    /// </summary>
    public void Init(
        ITooltipManager tooltipManager, ILiveEventsProgression? liveEvents, IHeroReleaseEventProgression? heroReleaseEvent, IBattlePassProgression? battlePass, IFeatureUnlocker? featureUnlocker,
        IAbstractStaminaProgression tokenProgression)
    {
        _tokenProgression = tokenProgression;
        HealthBar.Init(tooltipManager);
        PostReplayButton.Init(HandleOnPostReplayTapped, FlyoutManager);
        InitMode(GuiId.GuildBossBattleEndScreen, liveEvents, heroReleaseEvent, battlePass, featureUnlocker);
    }

    /// <param name="isFoughtOut">Whether the boss has been defeated or no round was left. Only then there are points for the battle pass.</param>
    public void Show(
        string? titleTextKey, string? subtitleTextKey, string bossUnitId, int fullBossHealth, int bossHealthAtBeginningOfBattle, int damageDealt, string? guildEmblemId,
        (List<UnitEndResult> Heroes, UnitEndResult? MachineOfWar) unitResults, IEnumerable<LootReward> rewards, bool isFoughtOut, bool showPostReplaySection,
        Action onScreenClosed, Action? onRetry, Action onPostReplay, List<AModifier>? modifiers)
    {
        Begin(onScreenClosed, onRetry);
        (_damageDealt, _onPostReplay) = (damageDealt, onPostReplay);
        PostReplaySection.SetActive(showPostReplaySection);
        PostReplayButton.Show(isOnlineOnly: true);
        OfferNextBattle(onRetry != null);
        ShowHeroes(unitResults.Heroes, modifiers);
        // Without a machine the call is skipped along with its arguments, so the access to
        // UnitModel can't meet null. The machine doesn't go through AddHero and thus never counts
        // as a level-up.
        AddMachineOfWar(unitResults.MachineOfWar)?.ShowWithoutXp(unitResults.MachineOfWar!.UnitModel, isDead: false);
        ShowLoot(rewards);
        // Comes after all portraits have been added, because it sets the height of their cells by
        // whether any of them shows experience.
        Show();
        Title.Show(titleTextKey);
        Subtitle.Show(subtitleTextKey);
        // Starts from the health before the attack; the second step brings in the damage.
        HealthBar.Show(fullBossHealth, bossHealthAtBeginningOfBattle, 0, showFullHealth: true);
        KalnLocalization.Units.UnitLongName(GuildBossName, KalnLocalization.Units.GetUnitVisualId(bossUnitId));
        foreach (var container in GuildEmblemContainers) WidgetPool.GetTrackedInstance(this, GuiId, GuildEmblemWidget, container).Show(guildEmblemId);
        // The value is given explicitly, because by default every battle that isn't lost brings
        // points, and this screen never concludes with a loss.
        ShowRelevantLiveEvents(GameMode.GuildBoss, hasPassPoints: isFoughtOut);
        State_1_Open();
        // Even a boss that survives gets the golden light, the cheering and the victory music.
        Conclude(true, unitResults.Heroes);
        // The screen is used again, so the note about an earlier replay has to give way to the
        // button.
        SetPostReplaySuccessTextVisibility(false);
    }

    public void SetPostReplayButtonBusy(bool busy) => PostReplayButton.SetBusy(busy);

    /// <summary>
    /// Button and note share one place, so exactly one of them is active. Both stay unseen while
    /// their section is hidden.
    /// </summary>
    public void SetPostReplaySuccessTextVisibility(bool visible)
    {
        PostReplayButton.SceneObject.SetActive(!visible);
        ReplayPostedText.SetActive(visible);
    }

    public void HandleOnRetryTapped() => Retry();
    public void HandleOnInfoButtonPressed(SceneObject anchor) => TooltipManager.ShowTitleDescription(anchor, ArrowPosition.Down, KalnLocalization.Tooltips.GuildBossBattleBriefingPopup_Info);
    public void HandleOnDamageDealtTapped(SceneObject anchor) => HealthBar.HandleOnDamageDealtTapped(anchor);

    public void State_1_Open() => ExitPreviousAndGetState<GuildBoss_State_1_Open>().Enter(this, State_2_UpdateHealthBar);
    public void State_2_UpdateHealthBar() => ExitPreviousAndGetState<GuildBoss_State_2_UpdateHealthBar>().Enter(() => HealthBar.UpdateHealth(_damageDealt), State_3_UpdateXp);
    public void State_3_UpdateXp() => EnterXp<GuildBoss_State_3_UpdateXp>(State_4_ShowLoot);
    public void State_4_ShowLoot() => ExitPreviousAndGetState<GuildBoss_State_4_ShowLoot>().Enter(_rewardWidgets, State_5_ShowButtons);
    public void State_5_ShowButtons() => ExitPreviousAndGetState<GuildBoss_State_5_ShowButtons>().Enter(this);

    protected override void Build()
    {
        Title = BuildTitle();
        Subtitle = BuildSubtitle();
        BuildInfoButton(Title.Transform.Parent!, HandleOnInfoButtonPressed);
        var boss = BuildSection("Boss");
        var name = Shape.New<RectTransform>("Name", "", boss).Size(Inner, 84);
        // Inner is 984, so the name gets 764 and leaves 110 at each side: 84 for the emblem and a
        // gap of 26.
        GuildBossName = LabelExtensions.Term("Words", "heading.center", name, Align.MiddleCenter, 0, 0, Inner - 220, 70);
        GuildEmblemWidget = PoolableWidget.CreateTemplate<GuildEmblemWidget>(this, 84, 84);
        GuildEmblemContainers = [Slot("Emblem", name, Align.MiddleLeft, 0, 0, 84, 84), Slot("Emblem", name, Align.MiddleRight, 0, 0, 84, 84)];
        HealthBar = GuildBossIngameHealthBar.Create(boss, Inner);
        BuildHeroes();
        BuildRewards();

        var replay = Shape.New<RectTransform>("Replay", "", ContentLayoutGroup).Size(Width, 96);
        PostReplaySection = replay.SceneObject;
        var post = At(Shape.New<Button>("PostReplay", "button.info", replay), Align.MiddleCenter, 0, 0, 520, 92);
        Sign("play", "text", post, Align.MiddleLeft, 24, 3, 48);
        LabelExtensions.Term("Words", "number.center", post, Align.MiddleCenter, 24, 3, 420, 60).Show("UI/GuildBoss_PostReplay");
        PostReplayButton = OnlineOfflineButton.On(post);
        ReplayPostedText = LabelExtensions.Term("Posted", "body.center", replay, Align.MiddleCenter, 0, 0, Inner, 60).SceneObject;
        ReplayPostedText.Get<Localize>()!.Show("UI/GuildBoss_ReplayPosted");

        // The tokens are read only when asked for, because Init sets them after Build has run.
        BuildNextBattle(new GuildBossTokenWidgetVisuals(), () => _tokenProgression.CanSpendDefaultAmount(), HandleOnRetryTapped);
        BuildButton("Continue", "button.primary", "UI/BattleEndScreen_Continue", HandleOnContinueTapped, out _);
        // PoseOpening also keeps the buttons invisible; they stay so until PoseButtons fades them
        // in during the last step.
        AddState<GuildBoss_State_1_Open>(0.6f, PoseOpening);
        AddState<GuildBoss_State_2_UpdateHealthBar>(0.2f);
        AddState<GuildBoss_State_3_UpdateXp>(0.2f);
        AddState<GuildBoss_State_4_ShowLoot>(0.2f);
        AddState<GuildBoss_State_5_ShowButtons>(0.3f, PoseButtons);
    }

    /// <summary>
    /// Clears the busy state, which would otherwise still block the button after the next battle.
    /// </summary>
    protected override void HideInternal()
    {
        PostReplayButton.SetBusy(false);
        PostReplayButton.Hide();
        base.HideInternal();
    }

    /// <summary>
    /// An invalid tap does nothing. The button isn't changed here; the caller reports progress
    /// through SetPostReplayButtonBusy and SetPostReplaySuccessTextVisibility.
    /// </summary>
    private void HandleOnPostReplayTapped(bool validTap)
    {
        if (validTap) _onPostReplay?.Invoke();
    }
}
