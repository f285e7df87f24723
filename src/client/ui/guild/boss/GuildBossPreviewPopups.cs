/*
 * Previews an attack on the guild's boss or on one of its guards, with the enemy on one side and
 * what the attack brings on the other. The abstract popup builds and fills the shared parts, while
 * its two subclasses supply the unit, the health and the middle section through overrides. Show
 * sets Encounter, returns the old widgets to the pool, fills all parts and then listens to the
 * guild boss. While the popup is open, those events update health, tokens and the best members;
 * once it is hidden, it stops listening and calls the caller back. The portrait and the helpers
 * for names, styles and pictures stand at the end.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// The popup is created on the first access and the same one is handed out from then on, so
    /// Show has to replace everything from the last time.
    /// </summary>
    public IMenu<GuildBossBattlePreviewPopup> guildBossPreview => field ??= Create<GuildBossBattlePreviewPopup>();
    public IMenu<GuildBossSupportingBattlePreviewPopup> guildBossGuardPreview => field ??= Create<GuildBossSupportingBattlePreviewPopup>();
}

/// <summary>Base class for the previews of attacks on the guild's boss or one of its guards. They are updated when other members attack.</summary>
public abstract class AGuildBossPreviewPopup : HalvesPopup, IGuildBossStateChangedListener
{
    private const float AbilitySize = 104, GuildRewardSize = 88, RewardWidth = 150, RewardHeight = 156, FaceSize = 84;
    private const float LeastTokens = 400;
    private const int Best = 3;

    /// <summary>
    /// Needed twice: when the row is built, and after each change of its style.
    /// </summary>
    private static readonly Edges _edges = new(10, 24, 10, 10);
    private TextLabel _name = null!;
    private GuildBossUnitPortrait _portrait = null!;
    private WidgetList<AbilityWidget> _abilities = null!;
    private WidgetList<UnitTraitsWidget> _traits = null!;
    private WidgetList<RewardWidget> _rewards = null!;
    private WidgetList<GuildBossBestWidget> _best = null!;
    private SceneObject _bestGroup = null!;
    private Fact _heroes = null!, _chest = null!;
    private TextLabel _guildXp = null!;
    private SceneObject _guildXpGroup = null!;
    private WidgetList<RewardWidget> _guildRewards = null!;
    private Image _enemy = null!;
    private StaminaTokensWidget _tokens = null!, _bombs = null!;
    private RelevantLiveEventsWidget _liveEvents = null!;
    private GuildBossAttackButtons _buttons = null!;
    private SceneObject _cheats = null!;
    private Action? _onClosed;
    /// <summary>
    /// Keeps adding and removing the listener in pairs, as Show may run again while the popup is
    /// open.
    /// </summary>
    private bool _isListening;

    /// <summary>
    /// Replaced by each Show. Handlers set up in Build read it when they are called, and so reach
    /// the present encounter without being attached again.
    /// </summary>
    protected GuildBossEncounterModel Encounter { get; private set; } = null!;
    protected IGuildBossProgression Boss => Menus.Player.guildBossProgression;
    protected IUnitProgression Units => Menus.Player.UnitProgression;

    // Parts that differ between boss and guard

    protected abstract string InfoTerms { get; }
    protected abstract IUnitModel CreateUnit();
    protected abstract void SayName(TextLabel label, IUnitModel unit);
    protected abstract void BuildHealth(VerticalLayout place);

    /// <summary>Builds the parts below the enemy.</summary>
    protected abstract void BuildMiddle(VerticalLayout place);
    /// <summary>
    /// Show calls this once Encounter is set, and before FillMiddle.
    /// </summary>
    protected abstract void ShowHealth();

    /// <summary>Fills these parts. The previous widgets are back in the pool.</summary>
    protected abstract void FillMiddle();

    /// <summary>Updates the health after an attack. The enemy is shown as defeated by <see cref="ShowWhetherDead"/> when the bar is empty.</summary>
    protected abstract void UpdateHealth();
    protected void ShowWhetherDead() => _portrait.ShowDead(Encounter.RemainingHP <= 0);

    /// <summary>The damage of the buttons for developers.</summary>
    protected abstract int[] CheatDamages { get; }

    /// <summary>The experience that the guild gets for defeating the enemy; null when there is never any.</summary>
    protected virtual int? GuildXp => null;

    /// <summary>The term for the line that names the boss's chest. Before an attack on a guard, the line adds that the chest comes only when the boss falls.</summary>
    protected virtual string ChestTerm => "UI/GuildBoss_ChestOfBoss";

    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.No;

    /// <param name="onBattleButtonClicked">Starts the battle, or returns what prevents it. <paramref name="onBombButtonClicked"/> does the same for a bomb.</param>
    /// <param name="onClosed">Called when the popup has closed.</param>
    public void Show(
        GuildBossEncounterModel encounterModel, Func<GuildBossAttackResult> onBattleButtonClicked, Func<OnBombPressedResult> onBombButtonClicked, Action? onClosed,
        List<PossibleReward> possibleRewards, bool isOnlineOnly)
    {
        (Encounter, _onClosed) = (encounterModel, onClosed);
        // The lists below only add widgets. Without this, a second Show would append its rows to
        // those of the first.
        ReturnAllTrackedInstancesToPool();
        Fit();
        var unit = CreateUnit();
        SayName(_name, unit);
        _portrait.Show(unit, encounterModel.BossUnitId, isDead: encounterModel.RemainingHP <= 0);
        _traits.Add().Show(unit);
        ShowAbilities(_abilities, unit, TooltipManager);
        ShowHealth();
        FillMiddle();
        foreach (var reward in possibleRewards.Sum())
        {
            // Guild credits and gold are shown as variable amounts; other rewards keep their plain
            // amount. An entry without a reward counts as one of the others.
            var growsWithDamage = reward.Reward?.IsGuildCreditReward() == true || reward.Reward is { Type: RewardType.Resource, Id: nameof(ResourceType.gold) };
            _rewards.Add().Show(reward, growsWithDamage ? new() { AmountVisibility = RewardWidget.Options.AmountVisibilityOptions.ShowAsVariableAmount } : default);
        }
        // An encounter belongs to a set and the set to a tier, so two steps up lead to the tier.
        var tier = encounterModel.Parent.Parent;
        _enemy.Style($"tile.{GuildBossLook.TierOf(tier.Index)}");
        // The style brings its own padding, which is replaced.
        _enemy.Get<HorizontalLayout>()!.Padding = _edges;
        // The chest depends on tier and set, so a guard leads to the same chest as its boss.
        // Without one the line is hidden.
        var chest = Boss.GetBossReward(tier.Index, encounterModel.Parent.Index);
        _chest.SceneObject.SetActive(chest != null);
        if (chest is { } spoil)
        {
            _chest.Sign = ThingArt.Get("chest", ChestLook.ColorOf(Menus.Player.productsProgression.GetChestType(spoil)));
            _chest.Say(false, ChestTerm, ("CHEST", Menus.Player.productsProgression.GetChestNameLocalizationTerm(spoil)));
        }
        // Null hides the line, as for a guard, while 0 keeps it visible but greyed out.
        _guildXpGroup.SetActive(GuildXp != null);
        if (GuildXp is { } xp) ShowGuildXp(xp);
        ShowBest();
        _heroes.Say(false, "UI/GuildBoss_HeroesAllowed", ("AMOUNT", GuildBossLook.CountHeroes(encounterModel, Menus.Player)));
        _tokens.Show();
        _bombs.Show();
        _liveEvents.Show(GameMode.GuildBoss, true, RelevantLiveEventsWidget.Context.BattleScreen);
        _buttons.Show(encounterModel, onBattleButtonClicked, onBombButtonClicked, isOnlineOnly);
        CheatContainer.Show(_cheats, Menus.Settings);
        // Registered only on the first Show since the last hiding, so that one event does not
        // update the popup twice.
        if (!_isListening) Boss.AddGuildBossStateChangeListener(this);
        _isListening = true;
        AnimateShow();
    }

    // Attacks of other members

    public virtual void HandleOnGuildBossHealthUpdated()
    {
        // Tokens are refreshed along with the health, and the buttons after them, because they too
        // depend on the tokens.
        UpdateHealth();
        _tokens.Show();
        _bombs.Show();
        _buttons.ShowTokens();
    }

    public void HandleOnGuildBossStateChanged()
    {
        // While the season runs, a changed state is treated like changed health. After its end
        // there is nothing left to attack, so the popup closes.
        if (Boss.IsCurrentSeasonRunning()) HandleOnGuildBossHealthUpdated();
        else Leave();
    }

    /// <summary>Closes the popup. Without an animation when another page covers it, so that the player returns to the page behind.</summary>
    protected void Leave()
    {
        if (SceneObject.ActiveInHierarchy) AnimateHide();
        else ImmediatelyHide();
    }

    public void HandleOnEncountersChanged()
    {
        // Only these widgets go back. Returning all tracked ones would also empty the abilities,
        // rewards and other parts, which are not filled again here.
        foreach (var widget in _bestWidgets) widget.ReturnToPool();
        ShowBest();
    }

    /// <summary>
    /// These events need no reaction of their own here; the popup follows the health, the state and
    /// the list of encounters.
    /// </summary>
    public void HandleOnGuildBossEncounterStarted() { }
    public void HandleOnGuildBossEncounterCompleted() { }
    public void HandleOnGuildBossEncounterKilled() { }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        StopListening();
        _liveEvents.Hide();
        _buttons.Hide();
        // The callback is taken out of the field before it is called. It may open the popup again,
        // and clearing the field afterwards would erase the callback of that new Show.
        var onClosed = _onClosed;
        _onClosed = null;
        onClosed?.Invoke();
    }

    protected override void OnDestroyed()
    {
        // Covers a popup that is destroyed without having been hidden. The listener is reached
        // through Menus.Player, so this is left out when the application quits or when there is no
        // player.
        if (!Globals.ApplicationQuit && Menus?.Player != null) StopListening();
        base.OnDestroyed();
    }

    private void StopListening()
    {
        // Can be called repeatedly, from hiding and from destruction, because the flag lets only
        // the first call through.
        if (_isListening) Boss.RemoveGuildBossStateChangeListener(this);
        _isListening = false;
    }

    // Building the popup

    protected override void Build()
    {
        _name = Text("", "title.center", Body);
        // Explain uses this button as the anchor of its tooltip, and is itself handed over while
        // the button is being made. The variable therefore needs a value beforehand; it is read
        // only when the tooltip opens.
        Button info = null!;
        info = At(Act("", "button.icon", Body, Explain, "info"), Align.UpperLeft, 24, -24, 88, 88).TellAtRest(Explain);
        var halves = BuildHalves();
        // The first half holds the enemy and the middle section, the second the rewards, facts and
        // tokens.
        var (fought, brought) = (Stack(halves, 24), Stack(halves, 24));
        var enemy = Row(fought, 20, "tile.epic");
        (enemy.Padding, enemy.ChildAlignment, _enemy) = (_edges, Align.LowerLeft, enemy.Get<Image>()!);
        _portrait = GuildBossUnitPortrait.Create(enemy);
        var words = Stack(enemy, 14).Grow();
        _abilities = new(this, Row(words, 16), AbilitySize, AbilitySize);
        _traits = new(this, words);
        // The subclasses add their parts at this point, so the order of these calls decides where
        // health and middle section stand.
        BuildHealth(words);
        BuildMiddle(fought);

        var won = Section("UI/GuildBoss_EachAttackBrings", brought, "UI/GuildBoss_MoreForMoreDamage");
        var row = Row(won, 16);
        _rewards = new(this, Row(row, 14).Grow(), RewardWidth, RewardHeight);
        var best = Stack(row, 8, "pill.low");
        best.Padding = new(16, 16, 4, 4);
        Text("UI/GuildBoss_MostDamage", "caption.center", best).Wrap = false;
        // Set and tier are taken from Encounter at the tap, as the popup outlives a single
        // encounter.
        best.Tap(() => ViewCommandExecutor.ShowGuildBossContributions(Encounter.Parent.Parent.Index, Encounter.Parent.Index));
        (_bestGroup, best.SceneObject.Name) = (best.SceneObject, "Contributions");
        var faces = Row(best, 14);
        faces.ChildAlignment = Align.MiddleCenter;
        // The widget is wider than the face: 84 + 34 = 118. GuildBossBestWidget takes the 34 off
        // again for the avatar, so both numbers have to change together.
        _best = new(this, faces, FaceSize + 34, FaceSize + 46);

        var facts = Row(brought, 16);
        _heroes = Fact.Create("people", "text", facts, anchor => TooltipManager?.ShowCharacterRestrictionWithDisallowedFaction(anchor, Units, Encounter.DisallowedFaction));
        _chest = Fact.Create((ThingArt.Get("chest", "legendary"), Color.White), facts).Tap(() =>
        {
            // The chest is looked up anew at the tap, since the line is built only once for all
            // encounters. Without a chest the tap does nothing.
            if (Boss.GetBossReward(Encounter.Parent.Parent.Index, Encounter.Parent.Index) is { } chest) ViewCommandExecutor.ShowGenericChestContentPopup(chest);
        }).NameAtRest("UI/GuildBoss_Chest_Title", "UI/GuildBoss_Chest_Text");
        var xp = Row(brought, 14, "pill");
        xp.Padding = new(10, 18, 8, 4);
        (_guildXpGroup, _guildRewards, _guildXp) = (xp.SceneObject, new(this, Row(xp), GuildRewardSize, GuildRewardSize), Text("", "body", xp));
        var tokens = Row(brought, 16);
        _tokens = StaminaTokensWidget.Create(tokens, LeastTokens, new GuildBossTokenWidgetVisuals()).Grow();
        // The token widgets are bound to their source once here. Show and the handlers only
        // refresh them.
        _tokens.Init(Boss.BattleTokens, TooltipManager);
        _bombs = StaminaTokensWidget.Create(tokens, LeastTokens, new GuildBossBombWidgetVisuals()).Grow();
        _bombs.Init(Boss.BombTokens, TooltipManager);
        _liveEvents = RelevantLiveEventsWidget.Create(Body, Inner);
        var player = Menus.Player;
        _liveEvents.Init(player.LiveEventsProgression, player.HeroReleaseEventProgression, player.BattlePassProgression, player.FeatureUnlocker);
        // The portrait has to exist by now, because a bomb sets off its shaking. HasJustOpened is
        // passed as a function so that it is read at the tap, not while building.
        _buttons = GuildBossAttackButtons.Create(Body, Menus, _portrait.HandleOnBombPressedFX, () => HasJustOpened);
        var cheats = Row(Body, 16);
        _cheats = cheats.SceneObject;
        // CheatDamages is read during Build, before any encounter is set, so an override must not
        // depend on Encounter.
        foreach (var damage in CheatDamages)
        {
            var dealt = damage;
            Act($"-{damage}", "button", cheats, () => HandleOnCheatDamagePressed(dealt)).Grow();
        }
        Act("Bombs", "button", cheats, HandleOnCheatBombRefillPressed).Grow();

        // Both texts come from the subclass's InfoTerms with a suffix, so each such term needs a
        // _Headline and a _Description.
        void Explain() => TooltipManager?.ShowTitleDescription(info.SceneObject, ArrowPosition.Up, (title, text) =>
        {
            title.Show($"{InfoTerms}_Headline");
            text.Show($"{InfoTerms}_Description");
        });
    }

    /// <summary>
    /// Hits the encounter on display by its index. The popup is not redrawn here, unlike after the
    /// refill of bombs below, which refreshes the widgets itself.
    /// </summary>
    private void HandleOnCheatDamagePressed(int damage) => Boss.CheatDealDamage(damage, Encounter.Index);

    private void HandleOnCheatBombRefillPressed()
    {
        Boss.BombTokens.Cheat_RefillStamina();
        _bombs.Show();
        _buttons.ShowTokens();
    }

    private void ShowGuildXp(int amount)
    {
        _guildXp.Say("UI/GuildBoss_GuildXpForVictory", ("AMOUNT", amount));
        // With an amount of 0 the text is muted and the icon greyed out. The icon shows no number,
        // because the text beside it already does.
        _guildXp.In(amount > 0 ? "text" : "muted");
        _guildRewards.Add().Show(
            new PossibleReward
            {
                Reward = Reward.ForResource(ResourceType.guildXp, amount), Source = LootSource.Guild, MinAmount = amount,
                AdditionalLootSourceData = new GuildAdditionalLootSourceData(Menus.Player.guildProgression.GetCurrentGuildState()?.EmblemId),
            },
            new() { AmountVisibility = RewardWidget.Options.AmountVisibilityOptions.NeverShowAmount, ShowGreyedOut = amount == 0 });
    }

    /// <summary>
    /// The widgets of the best members in use now, kept so that they can be returned on their own
    /// when the contributions change.
    /// </summary>
    private readonly List<GuildBossBestWidget> _bestWidgets = [];

    private void ShowBest()
    {
        // Only the list is emptied; the widgets must already be back in the pool. Show sees to
        // that for all of them, and HandleOnEncountersChanged for these.
        _bestWidgets.Clear();
        // Damage to boss and guards counts together: 500 + 300 ranks above 700 + 0. Members with
        // equal sums keep their order, and with nobody to show the group is hidden.
        var best = Encounter.ContributionSummaries.OrderByDescending(it => it.BossDamage + it.CrystalDamage).Take(Best).ToList();
        _bestGroup.SetActive(best.Count > 0);
        foreach (var one in best)
        {
            var widget = _best.Add();
            widget.Show(one);
            _bestWidgets.Add(widget);
        }
    }

    /// <summary>Shows the abilities of a boss, each with a tooltip.</summary>
    internal static void ShowAbilities(WidgetList<AbilityWidget> widgets, IUnitModel unit, ITooltipManager? tooltips)
    {
        // Works for any unit model. The caller must have returned earlier widgets, since this only
        // adds.
        foreach (var ability in unit.GetSortedAbilities())
        {
            // Skips abilities without an id and those that the rules do not count as usable.
            // Active and triggered abilities are looked up in different rules, so the kind has to
            // be checked first.
            if (ability.Id is not { } id || !(ability.IsActive ? StaticBattleRules.ActiveAbility.IsPlayerUsable(id) : StaticBattleRules.TriggeredAbility.IsPlayerUsable(id))) continue;
            // The config comes from the given unit. For the boss this is a model with the active
            // modifiers applied, so the texts describe the weakened ability.
            var config = unit.GetAbilityConfig(id);
            var widget = widgets.Add();
            // Damage to guards may have disabled an ability completely.
            if (ability.IsActive && Enum.TryParse(id, out ActiveAbilityType type) && StaticBattleRules.ActiveAbility.IsDisabled(type, config))
            {
                widget.ShowDisabled(id, ability.IsActive, unit.GetRarity(), anchor => tooltips?.ShowDynamicTooltip(
                    anchor, ArrowPosition.Down, new DynamicTooltipDefinition().AddTitle(text => KalnLocalization.Abilities.Name(text, id, true, ability.IsActive))
                        .AddDescription(text => KalnLocalization.Abilities.EnemyDescription(text, id, config, unit.Id)).AddSeparator()
                        .AddInfo(KalnLocalization.Tooltips.BattleHUD_Tooltip_AbilityDisabledByConfigModification_Description), replaceExistingTooltip: true), isReleased: true);
                // The disabled ability already has its widget and tooltip, so the usual display
                // below must be skipped.
                continue;
            }
            widget.ShowUnlocked(id, ability.IsActive, unit.GetRarity(), anchor => tooltips?.ShowTitleDescription(anchor, ArrowPosition.Down, (title, text) =>
            {
                KalnLocalization.Abilities.Name(title, id, true, ability.IsActive);
                KalnLocalization.Abilities.EnemyDescription(text, id, config, unit.Id);
            }), isReleased: true);
        }
    }
}

/// <summary>One of the members with the highest damage.</summary>
public sealed class GuildBossBestWidget : PoolableWidget
{
    /// <summary>
    /// Worked out in Build from the widget's width, and used by Show for the template of the
    /// avatar.
    /// </summary>
    private float _size;
    private RectTransform _place = null!;
    private TextLabel _damage = null!;
    private PlayerAvatarWidget? _avatar;

    public void Show(GuildBossPlayerContributionSummary contribution)
    {
        // The avatar is fetched once and then reused while the widget stays out of the pool.
        if (_avatar == null) _avatar = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<PlayerAvatarWidget>(_size, _size), _place);
        _avatar.Show(contribution.Player.avatar);
        _damage.Text = Numbers.Write(contribution.BossDamage + contribution.CrystalDamage);
    }

    public override void ReturnToPool()
    {
        base.ReturnToPool();
        // Forgotten together with the widget, so that the next Show fetches an avatar of its own.
        _avatar = null;
    }

    protected override void Build()
    {
        // Takes off the margin that the popup added: a width of 118 leaves 84 for the face.
        var size = RectTransform.SizeDelta.X - 34;
        _size = size;
        _place = Slot("Avatar", this, Align.UpperCenter, 0, 0, size, size);
        _damage = Text("", "caption.center", this, Align.LowerCenter, 0, 0, RectTransform.SizeDelta.X, 36, Align.MiddleCenter).In("enemy+45").NameAtRest(KalnLocalization.Tooltips.HeroDetails_DamageTitle);
    }
}

/// <summary>The preview of an attack on the boss. It also shows how the boss was weakened through its guards.</summary>
public sealed class GuildBossBattlePreviewPopup : AGuildBossPreviewPopup
{
    private const float SecondsToWaitBeforeClosing = 1.5f;

    private RectProgressBar _health = null!;
    private TextLabel _healthText = null!, _broken = null!;

    /// <summary>The boss' full health. It is kept here because a defeated boss no longer has it.</summary>
    private int _maxHealth;
    private SceneObject _modifiersGroup = null!;
    private WidgetList<GuildBossWeakeningsWidget> _weakenings = null!;
    private readonly List<GuildBossWeakeningsWidget> _weakeningsOfGuards = [];
    /// <summary>
    /// True from the moment the defeat is noticed. It keeps further updates from starting a second
    /// wait, and ShowHealth resets it, so that a wait for the old boss does not close the popup on
    /// the next one.
    /// </summary>
    private bool _isClosing;

    protected override string InfoTerms => "UI/GuildBossBattleBriefingPopup_Info_Tooltip";
    protected override string ChestTerm => "UI/GuildBoss_Chest";
    protected override int[] CheatDamages => [100, 10_000, 1_000_000];
    /// <summary>
    /// Wraps the boss in the modifiers won from its guards, so that traits and abilities are those
    /// the player will really meet.
    /// </summary>
    protected override IUnitModel CreateUnit() =>
        new UnitModelWithOverride(KalnViewLogger.Logger!, Units.GetNpcUnit(Encounter.BossUnitId, Encounter.BossLevel), Encounter.GetActiveModifiers(), Units);
    /// <summary>
    /// The rarity only matters for the colour of the strongest bosses; a unit without one is taken
    /// as common.
    /// </summary>
    protected override void SayName(TextLabel label, IUnitModel unit) => GuildBossLook.SayName(label, Encounter.BossUnitId, unit.GetRarity()?.ToRarity() ?? Rarity.Common, Boss);

    protected override void BuildHealth(VerticalLayout place)
    {
        _health = Progress(place, "bar.fill.enemy", 52);
        // The bar's own text is hidden because the label below writes the health with the kept
        // maximum.
        _health.Text.SceneObject.SetActive(false);
        _healthText = Text("", "number.center", _health, Align.MiddleCenter, 0, 0, 560, 50, Align.MiddleCenter).Rim();
    }

    protected override void BuildMiddle(VerticalLayout place)
    {
        var section = Stack(place, 10);
        _modifiersGroup = section.SceneObject;
        var head = Row(section);
        Text("UI/GuildBoss_WhatGuardsLost", "heading", head).Grow();
        _broken = Text("", "caption", head);
        _weakenings = new(this, Row(section, 32));
    }

    protected override void ShowHealth()
    {
        _isClosing = false;
        _maxHealth = Encounter.MaxHP;
        // At least 1, so that a boss whose full health is reported as 0 does not give the bar an
        // empty range.
        _health.Init(Math.Max(1, _maxHealth), hideText: true);
        _health.ImmediatelySetValue(Encounter.RemainingHP);
        Write(Encounter.RemainingHP);
    }

    protected override void FillMiddle()
    {
        // Runs from Show and after each change of health. Both return the earlier widgets first;
        // here only the references are dropped.
        _weakeningsOfGuards.Clear();
        var guards = Encounter.Parent.Encounters.Where(it => it.EncounterType == GuildBossEncounterType.Crystal).ToList();
        // The weakenings of all guards are counted together. With two guards of three each and two
        // reached so far, the head says 2 of 6.
        var all = guards.SelectMany(guard => guard.GetModifiers()).ToList();
        _modifiersGroup.SetActive(all.Count > 0);
        _broken.Say("UI/GuildBoss_Broken", ("AMOUNT", all.Count(it => it.IsApplied)), ("MAX", all.Count));
        foreach (var guard in guards)
        {
            var widget = _weakenings.Add();
            // The weakenings of the second guard are shown in reverse order, so that both sides are symmetrical.
            widget.Show(guard, isMirrored: _weakeningsOfGuards.Count > 0, () =>
            {
                // The second of two quick taps was meant for the page.
                if (!HasJustOpened) ViewCommandExecutor.ShowGuildBossSupportingBattleInfoPopup(guard.GetModifiers(), guard);
            });
            _weakeningsOfGuards.Add(widget);
        }
    }

    protected override void UpdateHealth()
    {
        // The number runs along with the bar. At the end the health is read again from the
        // encounter and the portrait follows, so the boss does not look dead before the bar is
        // empty.
        _health.AnimateToValue(Encounter.RemainingHP, () =>
        {
            Write(Encounter.RemainingHP);
            ShowWhetherDead();
        }, (_, now) => Write((int)now));
        // A hit may come from a guard that has just been weakened, so this section is rebuilt each
        // time while the rest of the popup stays.
        foreach (var widget in _weakeningsOfGuards) widget.ReturnToPool();
        FillMiddle();
        // Goes on only at the first update that finds the boss without health.
        if (Encounter.RemainingHP > 0 || _isClosing) return;
        _isClosing = true;
        if (SceneObject.ActiveInHierarchy) Tween.Pause(SecondsToWaitBeforeClosing).OnDone(Close);
        // Another page covers the popup, and the player will return to the next boss.
        else ImmediatelyHide();
    }

    /// <summary>
    /// While the feature is locked this gives 0 and not null, so the line stays and is shown in
    /// grey.
    /// </summary>
    protected override int? GuildXp => Menus.Player.FeatureUnlocker.HasUnlockedGuildLevelXpCreditsAndShop() ? Encounter.SetGuildXp : 0;

    private void Write(int health) => _healthText.Say(KalnLocalization.GuildBoss.GuildBossBattleBriefingPopup_HealthBar, health, _maxHealth);

    /// <summary>Closes the popup after the player has seen the boss' defeat. Meanwhile another page may cover it, or it may show the next boss.</summary>
    private void Close()
    {
        // The wait can outlast what it was started for: the popup may be destroyed, already
        // hidden, or showing another boss, in which case _isClosing is false again.
        if (this != null && _isClosing && !IsHidden()) Leave();
    }
}

/// <summary>The preview of an attack on a guard, with the weakenings that it brings and the guard's companions.</summary>
public sealed class GuildBossSupportingBattlePreviewPopup : AGuildBossPreviewPopup
{
    private const float EnemySize = 116;

    private GuildBossGuardBar _health = null!;
    private WidgetList<GuildBossSupportingBattleHealthBarStatDivider> _modifiers = null!;
    /// <summary>
    /// In the order of the encounter's modifiers, so that ShowModifiers can refresh the same
    /// widgets without going through the pool.
    /// </summary>
    private readonly List<GuildBossSupportingBattleHealthBarStatDivider> _modifierWidgets = [];
    private WidgetList<WavesUnitContainer> _enemies = null!;
    private SceneObject _more = null!;

    protected override string InfoTerms => "UI/GuildBossSupportingBattleBriefingPopup_Info_Tooltip";
    protected override int[] CheatDamages => [100, 1000, 100_000];

    protected override IUnitModel CreateUnit() => Units.GetNpcUnit(Encounter.BossUnitId, Encounter.BossLevel);
    protected override void SayName(TextLabel label, IUnitModel unit) => GuildBossLook.SayBattle(label, Encounter);
    protected override void BuildHealth(VerticalLayout place) => _health = GuildBossGuardBar.Create(place, 600, 52);

    protected override void BuildMiddle(VerticalLayout place)
    {
        var row = Row(place, 24);
        _modifiers = new(this, Row(Section("UI/GuildBoss_WhatBossLoses", row).Grow(), 8), GuildBossWeakeningsWidget.ModifierWidth, GuildBossWeakeningsWidget.ModifierHeight);
        var enemies = Section("UI/BattlePreviewPopup_Enemies", row);
        _enemies = new(this, Row(enemies, 14), EnemySize, EnemySize + 22);
        // The text never changes, so only its object is kept, to switch it on and off.
        _more = Text("UI/GuildBoss_MoreEnemies", "caption", enemies).SceneObject;
    }

    protected override void ShowHealth() => _health.Show(Encounter);

    protected override void FillMiddle()
    {
        _modifierWidgets.Clear();
        // One empty widget is added for each modifier; ShowModifiers then fills them by position.
        foreach (var _ in Encounter.GetModifiers()) _modifierWidgets.Add(_modifiers.Add());
        ShowModifiers();
        var boss = Units.GetNpcUnit(Encounter.BossUnitId, Encounter.BossLevel);
        // The note appears when the guard has a triggered ability that summons further enemies,
        // since those are not in the list below. Ids that do not parse are passed over.
        _more.SetActive(boss.GetAbilities().Exists(it => !it.IsActive && Enum.TryParse(it.Id, out TriggeredAbilityType type) && StaticBattleRules.TriggeredAbility.IsBossAbilityThatSummonsAdditionalEnemies(type)));
        // Equal ids, level included, share one container with a count: two of one id and one of
        // another make two containers, with 2 and 1. No list means no companions.
        foreach (var same in (Encounter.Enemies ?? []).GroupBy(id => id))
            _enemies.Add().Show(Units.GetNpcUnit(UnitNamingConventions.GetUnitIdWithoutLevel(same.Key), UnitNamingConventions.GetLevelFromUnitId(same.Key)), same.Count());
    }

    protected override void UpdateHealth()
    {
        // The boss was defeated, and the next one has other guards.
        if (!Encounter.Parent.IsCurrentlyActiveSet)
        {
            Leave();
            return;
        }
        // The weakenings and the portrait change only when the bar has arrived, so that they do
        // not run ahead of the health shown.
        _health.UpdateHealth(() =>
        {
            // When the popup is closed its widgets may belong to another one.
            if (IsHidden()) return;
            ShowModifiers();
            ShowWhetherDead();
        });
    }

    private void ShowModifiers()
    {
        // Pairs widgets and modifiers by position and stops at the shorter list, so the encounter
        // has to give its modifiers in the same order each time. The list for the popup is fetched
        // at the tap and is up to date.
        foreach (var (widget, modifier) in _modifierWidgets.Zip(Encounter.GetModifiers()))
            widget.Show(modifier, () => ViewCommandExecutor.ShowGuildBossSupportingBattleInfoPopup(Encounter.GetModifiers(), Encounter));
    }
}

/// <summary>The portrait of an enemy with rank and stars. It is dark after the defeat and shakes when a bomb falls.</summary>
public sealed class GuildBossUnitPortrait : Behaviour
{
    /// <summary>
    /// The size for which the offsets and sizes in Create are written; other sizes are scaled from
    /// it.
    /// </summary>
    private const float Usual = 290;

    private float _size;
    private GameObjectFromAssetBundle _portrait = null!;
    private Image _light = null!, _art = null!, _rank = null!, _dead = null!, _crown = null!;
    private UnitStarsAndLaurels _stars = null!;
    private UIPunchAnimation _punch = null!;
    private IUnitModel _unit = null!;
    private Action<SceneObject, IUnitModel>? _onClick;

    public static GuildBossUnitPortrait Create(EngineObject parent, float size = Usual)
    {
        // A size of 145 gives a scale of 0.5 and a light of 280 by 240. The rank sign would shrink
        // to 26 but is held at 36, so that it stays readable.
        var (place, scale) = (Shape.New<RectTransform>("Portrait", "", parent).Size(size, size), size / Usual);
        var it = place.SceneObject.Add<GuildBossUnitPortrait>();
        it._size = size;
        it._light = Light("epic/70", place, Align.MiddleCenter, 0, 0, 560 * scale, 480 * scale);
        it._portrait = At(Shape.New<RectTransform>("Picture", "", place), Align.MiddleCenter, 0, 0, size, size).SceneObject.Add<GameObjectFromAssetBundle>();
        it._punch = it._portrait.SceneObject.Add<UIPunchAnimation>();
        it._rank = Sign("medal", "gold", place, Align.UpperLeft, 4, -4, MathF.Max(36, 52 * scale));
        it._crown = Sign("crown", "gold", place, Align.UpperRight, -4, -4, 60 * scale);
        it._dead = Sign("wound", "enemy+30", place, Align.MiddleCenter, 0, 0, size * 0.4f);
        it._stars = At(UnitStarsAndLaurels.Create(place, 38 * scale), Align.LowerCenter, 0, 4, size, 40 * scale);
        return it;
    }

    /// <param name="looksLike">The id of the unit whose picture is shown. Rank and stars are those of the unit.</param>
    /// <param name="onClick">Called with the tapped object and the unit; null to leave taps to the object behind the portrait.</param>
    public void Show(IUnitModel unit, string looksLike, bool isDead, Action<SceneObject, IUnitModel>? onClick = null)
    {
        (_unit, _onClick) = (unit, onClick);
        // The tap is attached only once, though Show runs often. HandleOnClick reads the present
        // callback and unit, so a later Show needs no new handler.
        if (onClick != null && _portrait.Get<Button>() == null) _portrait.Tap(HandleOnClick);
        ShowPortrait(looksLike, isDead);
        ShowRarityFrame(unit.GetRarity() ?? UnitRarity.Common);
        ShowStars(unit.GetCurrentStarLevel());
        ShowRank(unit.GetRank());
        _crown.SceneObject.SetActive(unit.IsParagoth());
        // A shake that is still running belongs to the last unit and must not go on for this one.
        ResetShakeAnimation();
    }

    public void ShowPortrait(string unitId, bool isDead)
    {
        // Loaded at once, because ShowDead on the next line colours the image that the callback
        // stores in _art.
        _portrait.Show(GuildBossLook.Portrait(unitId), NamingConventions.AssetBundles.CreateUniqueAssetBundleGroup(nameof(GuildBossUnitPortrait)), art => _art = art.Get<Image>()!, isSync: true);
        ShowDead(isDead);
    }

    /// <summary>
    /// Builds the colour's name from the rarity in lower case, so Common becomes common/70. The
    /// theme needs such a colour for each rarity.
    /// </summary>
    public void ShowRarityFrame(UnitRarity rarity) => _light.Color = Theme.Color($"{rarity}".ToLowerInvariant() + "/70");
    public void ShowStars(int starLevel) => _stars.Show(starLevel);
    public void ShowRank(int rank) => (_rank.Sprite, _rank.Color) = KalnVisuals.RankSprite(rank);
    public void HandleOnClick() => _onClick?.Invoke(SceneObject, _unit);
    public void ResetShakeAnimation() => _punch.Finish();

    public void ShowDead(bool isDead)
    {
        // Half of each colour channel darkens the picture. The light behind it goes out and the
        // wound appears, and all three are undone when the unit is alive.
        _art.Color = isDead ? new(0.5f, 0.5f, 0.5f) : Color.White;
        _dead.SceneObject.SetActive(isDead);
        _light.SceneObject.SetActive(!isDead);
    }

    public void HandleOnBombPressedFX()
    {
        _punch.Trigger();
        // The burst is as large as the portrait. Parenting without keeping the world position
        // places it relative to the portrait.
        EffectArt.OnCanvas("burst", Element.Fire, _size).Transform.SetParent(Transform, false);
    }
}

/// <summary>Names and looks of the guild's enemies.</summary>
internal static class GuildBossLook
{
    /// <summary>
    /// Runs before the first use of this class and registers how pictures below guildboss/ are
    /// made. Portrait and Epic belong to this class, so asking for a reference through them makes
    /// sure that the recipe is there.
    /// </summary>
    static GuildBossLook() => Recipes.Family("guildboss/", path =>
    {
        // Takes the part between the last slash and the last underscore: epic/a_b_art gives a_b.
        // Underscores in the id are kept, but the path must have one after the id.
        var unitId = path[(path.LastIndexOf('/') + 1)..path.LastIndexOf('_')];
        // Paths that begin with epic/ get the round portrait; the others get a drawn figure of 512
        // with a clear background.
        var picture = path.StartsWith("epic/", StringComparison.Ordinal) ? KalnVisuals.UnitRoundPortraitSprite(unitId) : PortraitArt.Get(UnitArt.Look(unitId) with { IsBoss = true }, 512, clear: true);
        // The picture takes no taps, so they reach the object that carries it.
        var image = new SceneObject(unitId, typeof(RectTransform)).Add<Image>();
        (image.Sprite, image.RaycastTarget) = (picture, false);
        return image.Stretch().SceneObject;
    });

    /// <summary>The picture of a boss that stands free.</summary>
    public static AssetBundleReference Portrait(string unitId) => new(NamingConventions.Guild.GuildBossPortraitAssetBundleName(unitId), NamingConventions.Guild.GuildBossPortraitAssetName(unitId));

    /// <summary>The picture of a boss on the colours of its faction.</summary>
    public static AssetBundleReference Epic(string unitId) => new(NamingConventions.Guild.GuildBossEpicAssetBundleName(unitId), NamingConventions.Guild.GuildBossEpicAssetName(unitId));

    /// <summary>Shows the members who are fighting now. If there are too many, the last place shows the number of the others.</summary>
    public static void ShowFighters(WidgetList<PlayerAvatarWidget> faces, TextLabel others, IReadOnlyCollection<GuildBossFightingPlayerData> fighters, int most)
    {
        // The number of the others takes up a place itself. With room for 5, 7 fighters give 4
        // faces and +3, while 5 fighters give 5 faces and no number.
        var shown = fighters.Count > most ? most - 1 : fighters.Count;
        // An arrow points down to the enemy whom they are fighting.
        foreach (var fighter in fighters.Take(shown)) faces.Add().Show(fighter.AvatarData, arrowIndicatorDirection: PlayerAvatarWidget.ArrowIndicatorDirection.Bottom);
        others.SceneObject.SetActive(shown < fighters.Count);
        others.Text = $"+{fighters.Count - shown}";
        // Moves the number behind the faces, which were added after it.
        others.Transform.SiblingIndex = int.MaxValue;
    }

    /// <summary>Shows the name of a boss. The strongest ones have the colour of their tier.</summary>
    public static TextLabel SayName(TextLabel label, string bossUnitId, Rarity rarity, IGuildBossProgression boss, bool isShort = false)
    {
        label.Say(isShort ? KalnLocalization.Units.UnitShortNameTerm(bossUnitId) : KalnLocalization.Units.UnitNameTerm(bossUnitId));
        // Other names keep the colour that the label already has, so the caller's style stays.
        return boss.IsParagoth(bossUnitId) ? label.In(ColorOf(rarity)) : label;
    }

    /// <summary>Shows the name of a guard's battle.</summary>
    public static TextLabel SayBattle(TextLabel label, GuildBossEncounterModel guard) =>
        label.Say(text => KalnLocalization.Ui.GuildBossScreen_BattleName_Term(text, guard.BossType ?? "", guard.Index));

    /// <summary>The number of heroes that may fight. Machines of war are not counted.</summary>
    public static int CountHeroes(GuildBossEncounterModel encounter, UserProgression player) =>
        player.guildBossProgression.GetDeployableUnits(encounter.Index).Count(id => !player.UnitProgression.IsMachineOfWar(id));

    /// <summary>The style for a tier. The server may send more tiers than there are styles.</summary>
    public static string TierOf(TierIndex tier)
    {
        var index = tier.GetIntValue();
        // Tiers above Legendary get the style of Legendary and negative ones that of 0. The
        // difference is logged, so that a missing style is noticed without breaking the screen.
        var nearest = Math.Clamp(index, 0, (int)Rarity.Legendary);
        if (nearest != index) KalnViewLogger.Log($"Invalid rarity frame: {index}", KalnCore.LogLevel.Warning);
        return $"{(Rarity)nearest}".ToLowerInvariant();
    }

    /// <summary>
    /// Legendary becomes legendary+30, a lighter or stronger name than the plain rarity that TierOf
    /// returns for styles, so the two are not interchangeable.
    /// </summary>
    public static string ColorOf(Rarity rarity) => $"{rarity}".ToLowerInvariant() + "+30";
}
