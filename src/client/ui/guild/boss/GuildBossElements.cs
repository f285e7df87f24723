/*
 * Draws the parts of the guild boss screen: a tier with its bosses, a single boss with its chest,
 * a guard with its health, and an entry for a member's attack. A tier compares each of its sets
 * with the present one and passes the result on as a signed place, which decides what a boss shows
 * and how it reacts to taps. The guard can be shown again while its health bar is moving, and then
 * puts off everything but the faces of the fighters. All four are pooled widgets: Build creates
 * the elements once, and Show must reset whatever an earlier use may have left.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>All bosses of a tier in their order: defeated ones, the present one, and those to come.</summary>
public sealed class GuildBossScreenContainerTier : PoolableWidget
{
    private TextLabel _title = null!;
    private WidgetList<GuildBossSetWidget> _sets = null!;

    /// <param name="current">The set that the guild is fighting.</param>
    /// <param name="hasContributions">Whether the guild has fought in this tier before, in this season.</param>
    public void Show(GuildBossTierModel tier, GuildBossSetModel current, bool hasContributions, Action<GuildBossEncounterModel> onBossTapped)
    {
        _title.Say(KalnLocalization.Ui.ColouredRarityNameTerm(tier.GetRarity()));
        // Compare looks at the tier first and at the set second. With tier 1, set 2 as the present
        // one, set 1 of tier 1 gives a negative number, set 2 gives 0, and any set of tier 2 a
        // positive one.
        foreach (var set in tier.Sets) _sets.Add().Show(set, Compare(set, current), hasContributions, onBossTapped);
    }

    /// <returns>Negative for a set that the guild has already completed.</returns>
    internal static int Compare(GuildBossSetModel set, GuildBossSetModel current) =>
        (set.Parent.Index.GetIntValue(), set.Index.GetIntValue()).CompareTo((current.Parent.Index.GetIntValue(), current.Index.GetIntValue()));

    protected override void Build()
    {
        var row = this.AsRow(16, "pill.low");
        row.Padding = new(24, 24, 14, 14);
        _title = Text("", "heading", row);
        // Keeps the titles of short and long names equally wide, so that the bosses start at the
        // same place in each tier.
        _title.SceneObject.Add<LayoutElement>().MinWidth = 190;
        // A tier may have more sets than fit side by side.
        var sets = Grid(row, GuildBossSetWidget.Width, 12).Grow();
        sets.ChildAlignment = Align.UpperCenter;
        _sets = new(this, sets, GuildBossSetWidget.Width, GuildBossSetWidget.Height);
    }
}

/// <summary>A boss of a tier, with its chest.</summary>
public sealed class GuildBossSetWidget : PoolableWidget
{
    /// <summary>
    /// The height is the face and the two lines below it: 108 + 34 + 28 = 170. The tier's grid uses
    /// both sizes, so a change here also moves its cells.
    /// </summary>
    public const float Width = 220, Height = Face + NameHeight + WordsHeight;
    private const float Face = 108, NameHeight = 34, WordsHeight = 28, Chest = 68, Sum = 60;

    private Image _tile = null!, _face = null!, _frame = null!, _tick = null!, _lock = null!, _crown = null!, _chest = null!;
    private Button _contributions = null!, _cheat = null!;
    private TextLabel _name = null!, _words = null!;
    private GuildBossSetModel _set = null!;
    /// <summary>
    /// Only the sign matters: negative for defeated, 0 for present, positive for still to come.
    /// Taps and tooltips read it later, so it is kept from Show.
    /// </summary>
    private int _place;
    private Action<GuildBossEncounterModel> _onBossTapped = null!;

    private IGuildBossProgression Boss => Player.guildBossProgression;

    /// <param name="place">Negative for a defeated boss, 0 for the present one.</param>
    public void Show(GuildBossSetModel set, int place, bool hasContributions, Action<GuildBossEncounterModel> onBossTapped)
    {
        (_set, _place, _onBossTapped) = (set, place, onBossTapped);
        // May be null if the set has no current boss; the face, the name and the words below are
        // then left out.
        var boss = set.GetCurrentBossEncounter()?.BossUnitId;
        _tile.Style($"tile.{GuildBossLook.TierOf(set.Parent.Index)}");
        _face.Sprite = boss == null ? null : PortraitArt.Get(UnitArt.Look(boss) with { IsBoss = true }, 256, clear: true);
        _face.Color = place == 0 ? Color.White : new(0.5f, 0.53f, 0.66f);
        _frame.SceneObject.SetActive(place == 0);
        _crown.SceneObject.SetActive(Boss.IsParagoth(boss));
        _tick.SceneObject.SetActive(place < 0);
        // Relies on _place having been set above.
        ShowWords(boss, set.Parent.GetRarity());
        _lock.SceneObject.SetActive(place > 0);
        // A defeated boss has no chest to show any more. For the others the reward may still be
        // missing, which hides the chest as well.
        var chest = place < 0 ? null : Boss.GetBossReward(set.Parent.Index, set.Index);
        _chest.SceneObject.SetActive(chest != null);
        // For bosses to come there may be results of an earlier round.
        _contributions.SceneObject.SetActive(place >= 0 && hasContributions);
        _cheat.SceneObject.SetActive(place != 0 && Menus.Settings.IsCheatModeEnabled());
        if (chest is { } reward) _chest.ShowChestImage(reward, Player.productsProgression);
    }

    /// <summary>Shows below the boss that it is defeated, or its title while it is still to come.</summary>
    private void ShowWords(string? boss, Rarity rarity)
    {
        _name.SceneObject.SetActive(boss != null);
        // The present boss gets no words, only its name. A defeated one gets the term for defeat,
        // one to come its title.
        var words = boss == null || _place == 0 ? null : _place < 0 ? DefeatedTerm(boss) : KalnLocalization.Units.UnitTitleTerm(boss);
        // Not every boss has a title, so that term is looked up before it is shown. The term for
        // defeat is shown without this check.
        _words.SceneObject.SetActive(words != null && (_place < 0 || Terms.Has(words)));
        if (boss == null) return;
        // Runs for every place, as the name is shown even where there are no words. The short form
        // is for bosses to come.
        GuildBossLook.SayName(_name.In("text"), boss, rarity, Boss, isShort: _place > 0);
        // The line is active only if words is not null, which is why words can be used below
        // without another check.
        if (!_words.SceneObject.ActiveSelf) return;
        _words.Say(words!).In(Boss.IsParagoth(boss) ? GuildBossLook.ColorOf(rarity) : "muted+20");
    }

    /// <summary>Tells the boss' name and title, and whether it is defeated.</summary>
    private void TellWho()
    {
        if (_set.GetCurrentBossEncounter() is not { BossUnitId: var boss }) return;
        var title = KalnLocalization.Units.UnitTitleTerm(boss);
        var rows = new DynamicTooltipDefinition().AddTitle(KalnLocalization.Units.UnitNameTerm(boss));
        // A boss without a title gets a tooltip without this line instead of a bare term.
        if (Terms.Has(title)) rows.AddDescription(text => text.Show(title));
        rows.AddSeparator().AddInfo(text => text.Show(_place < 0 ? DefeatedTerm(boss) : _place > 0 ? "UI/GuildBossScreen_BeatPreviousBoss_Flyout" : "UI/GuildBoss_Round_Text"));
        TooltipManager?.ShowDynamicTooltip(SceneObject, ArrowPosition.Down, rows, replaceExistingTooltip: true);
    }

    private string DefeatedTerm(string boss) => $"UI/GameMode_Screen_GuildBoss_Defeat{(Boss.IsParagoth(boss) ? "_Paragoth" : "")}";

    /// <summary>
    /// The place decides what a tap does: the present boss is handed to the callback, a defeated
    /// one shows who has contributed, and one to come explains that the previous boss must be
    /// beaten first.
    /// </summary>
    public void HandleOnElementTapped()
    {
        if (_place == 0 && _set.GetCurrentBossEncounter() is { } boss) _onBossTapped(boss);
        else if (_place < 0) ShowContributions();
        else FlyoutManager?.ShowGenericMessage("UI/GuildBossScreen_BeatPreviousBoss_Flyout", SceneObject);
    }

    private void ShowContributions() => ViewCommandExecutor.ShowGuildBossContributions(_set.Parent.Index, _set.Index);

    public void HandleOnChestTapped()
    {
        // The reward is looked up again on the tap instead of being kept from Show, so the popup
        // shows the present one.
        if (Boss.GetBossReward(_set.Parent.Index, _set.Index) is { } chest) ViewCommandExecutor.ShowGenericChestContentPopup(chest);
    }

    protected override void Build()
    {
        _tile = Panel("tile.common", this, Align.UpperCenter, 0, 0, Face, Face);
        _face = Picture(null, _tile, Align.MiddleCenter, 0, 0, Face - 8, Face - 8);
        _frame = Shape.New<Image>("Frame", "frame.highlight", _tile).Stretch(-4, -4, -4, -4);
        // The frame lies over the tile and is larger than it by 4 on each side; it must not catch
        // the taps meant for what is below.
        _frame.RaycastTarget = false;
        _tick = Tick(_face, Align.LowerRight, 12, -12);
        _lock = Sign("lock", "text", _face, Align.MiddleCenter, 0, 0, 48);
        _crown = Sign("crown", "gold", _face, Align.UpperLeft, -8, 8, 48);
        // The two lines stack from the bottom: the words take up 0 to 28, the name 28 to 62, and
        // the face begins above that.
        _name = Line("body.center", WordsHeight, NameHeight);
        _words = Line("caption.center", 0, WordsHeight);
        this.Tap(HandleOnElementTapped).TellAtRest(TellWho);
        // Measured from the bottom, 34 + 28 - 8 = 54 puts the chest's lower edge 8 below that of
        // the face at 62, so it overlaps the corner. It has a tap action of its own, apart from
        // the one for the whole boss.
        _chest = Picture(null, this, Align.LowerRight, -8, NameHeight + WordsHeight - 8, Chest, Chest);
        _chest.Tap(HandleOnChestTapped);
        _chest.SceneObject.Name = "Chest";
        _contributions = At(Act("", "button.icon", this, ShowContributions, "people"), Align.LowerLeft, 0, NameHeight + WordsHeight - 4, Sum, Sum).NameAtRest("UI/GuildBoss_WhoHelps");
        _contributions.SceneObject.Name = "Contributions";
        _cheat = At(Act("Here", "button", this, () => Boss.CheatForwardToIndex(_set.Parent.Index, _set.Index)), Align.UpperLeft, -16, 12, 96, 56);

        TextLabel Line(string style, float low, float height)
        {
            // Names differ in length, but the space is fixed: the text may shrink from the style's
            // size down to 16 and doesn't wrap into the neighbouring line.
            var label = Text("", style, this, Align.LowerCenter, 0, low, Width, height, Align.MiddleCenter);
            (label.MinSize, label.MaxSize, label.Wrap) = (16, label.FontSize, false);
            return label;
        }
    }
}

/// <summary>A guard of the boss. Damage to the guard weakens the boss.</summary>
public sealed class GuildBossScreenElementCurrentMiniBoss : PoolableWidget
{
    public const float LeastWidth = 480, Height = 236;
    private const float Portrait = 172, ModifierWidth = 140, ModifierHeight = 104, FighterSize = 42;
    private const int MostFighters = 3;

    private GuildBossUnitPortrait _portrait = null!;
    private TextLabel _name = null!;
    private GuildBossGuardBar _health = null!;
    private WidgetList<GuildBossSupportingBattleHealthBarStatDivider> _modifiers = null!;
    /// <summary>
    /// The modifier widgets in use, in the order of the encounter's modifiers. They are kept so
    /// that they can be returned and filled again without touching the rest of the card.
    /// </summary>
    private readonly List<GuildBossSupportingBattleHealthBarStatDivider> _shownModifiers = [];
    private WidgetList<PlayerAvatarWidget> _fighters = null!;
    private TextLabel _moreFighters = null!;
    private GuildBossEncounterModel _encounter = null!;
    private Action<GuildBossEncounterModel> _onTapped = null!;

    public void Show(GuildBossEncounterModel encounter, Action<GuildBossEncounterModel> onTapped)
    {
        _onTapped = onTapped;
        // The faces are returned before new ones are added, or they would pile up with each Show.
        // This comes before the early return below, so the fighters stay up to date while the bar
        // is moving.
        WidgetPool.ReturnAllTrackedInstances(WidgetPool.GetTemplate<PlayerAvatarWidget>(FighterSize, FighterSize), this);
        GuildBossLook.ShowFighters(_fighters, _moreFighters, [.. Player.guildBossProgression.GetCurrentlyFightingPlayers(encounter.Index)], MostFighters);
        // A bar that is moving goes on, and the rest is updated at its end.
        if (encounter == _encounter && _health.IsCounting) return;
        // Reached for another encounter, or for the same one while its bar is at rest. The early
        // return compares objects, so a newly loaded encounter is always drawn in full.
        _encounter = encounter;
        _portrait.Show(Player.UnitProgression.GetNpcUnit(encounter.BossUnitId, encounter.BossLevel), encounter.BossUnitId, isDead: encounter.RemainingHP <= 0);
        GuildBossLook.SayBattle(_name, encounter);
        _health.Show(encounter);
        foreach (var modifier in _shownModifiers) modifier.ReturnToPool();
        _shownModifiers.Clear();
        // Only takes as many widgets from the pool as there are modifiers; ShowModifiers fills
        // them.
        foreach (var _ in encounter.GetModifiers()) _shownModifiers.Add(_modifiers.Add());
        ShowModifiers();
    }

    public void UpdateHealth() => _health.UpdateHealth(() =>
    {
        // Runs in the callback, so the portrait doesn't appear dead while the bar is still
        // falling.
        _portrait.ShowDead(_encounter.RemainingHP <= 0);
        ShowModifiers();
    });

    public void HandleOnInfoTapped() => ViewCommandExecutor.ShowGuildBossSupportingBattleInfoPopup(_encounter.GetModifiers(), _encounter);

    protected override void Build()
    {
        var card = Shape.New<Image>("Card", "tile.epic", this).Stretch();
        _portrait = At(GuildBossUnitPortrait.Create(card, Portrait), Align.UpperLeft, 4, -4, Portrait, Portrait);
        _name = Text("", "heading", card, Align.UpperLeft, Portrait + 16, -14, 280, 50).Rim();
        (_name.MinSize, _name.MaxSize) = (26, 42);
        // Wide enough for two modifiers with the gap between them: 2 * 140 + 4 = 284.
        _modifiers = new(this, At(Row(card, 4), Align.UpperLeft, Portrait + 12, -66, 2 * ModifierWidth + 4, ModifierHeight), ModifierWidth, ModifierHeight);
        // The faces stand beside the guard's rank.
        var fighters = At(Row(card, 4), Align.UpperLeft, 44, -8, 140, FighterSize);
        (_fighters, _moreFighters) = (new(this, fighters, FighterSize, FighterSize), Text("", "caption", fighters).In("text").Rim());
        _health = GuildBossGuardBar.Create(card, 444, 42);
        At(_health, Align.LowerCenter, 0, 18, 444, 42);
        // The fields are read when the tap comes, as Build runs only once while Show may change
        // both later.
        this.Tap(() => _onTapped(_encounter));
    }

    /// <summary>The attack may have weakened the boss further.</summary>
    private void ShowModifiers()
    {
        // Pairs widgets and modifiers by position and stops at the shorter list, so their order
        // must stay the same between Show and UpdateHealth. The modifiers are fetched again to get
        // their present values.
        foreach (var (widget, modifier) in _shownModifiers.Zip(_encounter.GetModifiers())) widget.Show(modifier, HandleOnInfoTapped);
    }
}

/// <summary>An attack of a member on the boss or a guard, with its damage and time.</summary>
public sealed class GuildBossScreenElementCurrentActivityDamageWidget : PoolableWidget
{
    private const float AvatarSize = 56;

    private Image _sign = null!, _target = null!;
    private RectTransform _avatarPlace = null!;
    private PlayerAvatarWidget? _avatar;
    private TextLabel _message = null!, _damage = null!, _time = null!;
    private GuildBossPlayerActivity _activity = null!;

    public override void ReturnToPool()
    {
        base.ReturnToPool();
        // The avatar is tracked by the pool and must not be used after the return; null makes the
        // next Show fetch one.
        _avatar = null;
    }

    /// <param name="encounter">The enemy; null when the present set does not have it any more.</param>
    public void Show(GuildBossPlayerActivity activity, GuildBossEncounterModel? encounter, bool isHighlighted, int index)
    {
        _activity = activity;
        // The index starts at 0, so the first entry gets the plain style. An entry to be
        // highlighted gets its own style whatever its index.
        this.Style(isHighlighted ? "line.own" : index % 2 == 0 ? "line" : "line.odd");
        if (_avatar == null) _avatar = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<PlayerAvatarWidget>(AvatarSize, AvatarSize), _avatarPlace);
        _avatar.Show(activity.Player.avatar);
        var isBomb = activity.Type == GuildBossPlayerActivityType.BombDamage;
        (_sign.Sprite, _sign.Color) = (Theme.Icon(isBomb ? "atom" : "sword"), Theme.Color(isBomb ? "gold" : "muted+20"));
        _target.SceneObject.SetActive(encounter != null);
        // Guards are of the type Crystal and get the shield; the rest get the devil. Without an
        // encounter the icon is hidden, so its sprite doesn't matter then.
        _target.Sprite = Theme.Icon(encounter?.EncounterType == GuildBossEncounterType.Crystal ? "shield" : "devil");
        var name = string.IsNullOrEmpty(activity.Player.displayName) ? KalnLocalization.Guilds.NotAMemberPlayerName() : activity.Player.displayName;
        // What was hit can't be named without the encounter, so the message is reduced to the
        // member's name. Damage and time are still shown.
        if (encounter == null) _message.Say(PlayerText.Of(name));
        else KalnLocalization.Ui.GuildBossScreen_ActivityDamage(
            _message.GetOrAddComponent<Localize>(), name, activity.Type, encounter.BossUnitId, encounter.BossType ?? "", encounter.EncounterType, encounter.Index);
        _damage.Text = $"+{Numbers.Write(activity.Value)}";
        // Hidden when the time is unknown, which also keeps a reused entry from showing an old
        // one.
        _time.SceneObject.SetActive(activity.Time != null);
        if (activity.Time is { } time)
            _time.Say(() => KalnLocalization.Guilds.Chat.ChatMsgTimeDiff(KalnLocalization.Time.DaysOrHoursOrMinutesOrLessThanMinuteTimeFormat(Player.TimeSource.GetServerTimeUtcAsDateTime() - time)));
    }

    protected override void Build()
    {
        this.AsRow(14, "line").Padding = new(14, 14, 6, 6);
        _avatarPlace = Shape.New<RectTransform>("Avatar", "", this).Size(AvatarSize, AvatarSize);
        _sign = Sign("sword", "muted+20", this, 34);
        _target = Sign("devil", "muted+20", this, 34);
        _message = Text("", "body", this).Grow();
        _damage = Text("", "number", this).In("enemy+45").NameAtRest(KalnLocalization.Tooltips.HeroDetails_DamageTitle);
        _time = Text("", "caption", this);
        // A least width and alignment to the right keep the times in one column, and the damage
        // beside them, although the texts differ in length.
        _time.SceneObject.Add<LayoutElement>().MinWidth = 110;
        _time.Alignment = Align.MiddleRight;
        // Reads _activity at the time of the tap, so one action set up in Build serves whatever
        // entry the widget shows later.
        this.Tap(() =>
        {
            if (_activity.Player.me) ViewCommandExecutor.ShowCurrentPlayerProfilePopup(null);
            else ViewCommandExecutor.ShowPlayerProfilePopup(_activity.Player.userId, _activity.Player.displayName ?? "", _activity.Player.avatar);
        });
    }
}
