using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public enum FlyoutType { Meta = 0, BattleSystem = 1, BattleUser = 2 }

/// <inheritdoc cref="IFlyoutManager"/>
/// <remarks>Only a limited number of each type is shown at a time; further ones are dropped. Damage appears around the unit that was hit. Other texts stay above their unit, and later ones push them up, so that all can be read.</remarks>
public sealed class FlyoutManager : Behaviour, IFlyoutManager
{
    private const float OfNumber = 0.95f, Short = 1.1f, Long = 1.9f, Longest = 2.6f, OfName = 0.8f, BetweenQueued = 0.5f;

    /// <summary>The height of the letters in answers to taps on the board.</summary>
    private const float OfRefusal = 44;

    /// <summary>The height of the letters beside the number of a special blow.</summary>
    private const float OfBlow = 32;

    /// <summary>The height of the letters in the name of an ability, which is read at a glance and so is as large as the room between the figures allows.</summary>
    private const float SizeOfName = 40;
    private const int Order = 900, Edge = 20;
    private const string Gain = "green", Loss = "enemy", Armour = "gold", Hint = "text";

    /// <summary>The icon for units that leave the battle.</summary>
    private const string Gone = "ghost";

    /// <summary>How far scattered texts stand from their unit: less than half the way to the next unit.</summary>
    private const float LeastAside = 0.5f, MostAside = 1.5f;

    /// <summary>The part of that way which texts about blows keep, so that they stay at the figure that was struck.</summary>
    private const float Attached = 0.35f;

    /// <summary>The distance within which a special blow is told only once: from a tile to the next one.</summary>
    private const float Around = 5;

    /// <summary>The size of the number of a very slight blow, compared with the heaviest one.</summary>
    private const float LeastWeight = 0.8f;

    private static readonly int[] _maxFlyouts = [3, 100, 3], _quadrantsOrder = [0, 2, 3, 1];
    private static readonly (int X, int Z)[] _quadrants = [(-1, 1), (1, 1), (1, -1), (-1, -1)];

    private readonly int[] _activeFlyouts = new int[3];
    private readonly Stack<PoolableFlyout> _free = [];
    private readonly Stack<DamageHud> _freeDamage = [];
    private readonly Stack<RefillHud> _freeRefills = [];
    private readonly Stack<LocalizedTextImageFlyout> _freeSigns = [];
    private readonly Stack<MessageFlyout> _freeMessages = [];
    private readonly List<PoolableFlyout> _shown = [];
    private readonly Queue<Action> _queuedFlyouts = [];
    private readonly UnitRoom _room = new();
    private RectTransform _overBoard = null!;
    private Routine? _queueRoutine;
    private Camera? _cameraRendering3D;

    /// <summary>The special blow that was told last.</summary>
    private (Sprite? Sign, Action<Localize> Write)? _blow;

    /// <summary>The highest damage of an attack in this battle so far.</summary>
    private int _heaviest;

    /// <summary>Makes the manager on a canvas above everything else. Texts about the board stay below popups that cover it.</summary>
    public static FlyoutManager Create()
    {
        var canvas = new SceneObject("Flyouts", typeof(Canvas), typeof(CanvasScaler)) { KeepAcrossScenes = true };
        canvas.Get<CanvasScaler>()!.Expand = true;
        canvas.Get<Canvas>()!.SortingOrder = Order;
        var it = canvas.Add<FlyoutManager>();
        it._overBoard = Shape.New<RectTransform>("OverBoard", "", canvas).Stretch();
        var layer = it._overBoard.SceneObject.Add<Canvas>();
        (layer.OverrideSorting, layer.SortingOrder) = (true, 840);
        return it;
    }

    public void SetupBattle(Camera mainCamera) => (_cameraRendering3D, _heaviest) = (mainCamera, 1);

    /// <summary>Whether the names of abilities and effects are shown. Without them it can be tested whether players recognise these by their looks.</summary>
    public bool NamesAbilities { get; set; } = true;

    public bool IsShowingDamage => _shown.Exists(static flyout => flyout is DamageHud or LocalizedTextImageFlyout { IsPointing: true });

    /// <summary>The rectangles of all texts that are visible now, in pixels.</summary>
    internal IEnumerable<Rect> Words => _shown.Select(static it => it.OnScreen);

    private IEnumerable<Rect> Taken => Words.Concat(SceneObject.FindAll<IOverBoard>().Select(static it => it.Place).OfType<Rect>());

    /// <summary>Whether the name of an ability stands beside the unit with this head.</summary>
    internal bool IsNamed(Transform head) => _shown.Exists(it => it is LocalizedTextImageFlyout sign && sign.Names(head));

    protected override void OnLateFrame() => PushUp();

    private void PushUp()
    {
        for (var i = _shown.Count - 1; i >= 0; i--) _shown[i].Place(_shown, i);
        // An earlier number that comes upon another unit or its number goes as soon as it has been seen, even after two blows at once.
        foreach (var flyout in _shown)
            if (flyout is DamageHud { IsPushedUp: true, HasBeenSeen: true } earlier
                && (_room.IsOnOther(earlier.OnScreen, earlier.About) || _shown.Exists(it => it is DamageHud number && !number.IsAboutSame(earlier) && UnitRoom.Common(number.OnScreen, earlier.OnScreen) > 0))) earlier.End();
    }

    // Menus
    public void ShowGenericMessage(Action<Localize> localizeAction, SceneObject source)
    {
        if (source == null) return;
        RiseOver(source);
        if (source.Transform is not RectTransform control) ShowGenericMessage(localizeAction, source.Transform.Position);
        else if (_shown.Find(it => it is MessageFlyout shown && shown.IsAbout(control)) is MessageFlyout known) known.ShowMessage(localizeAction, control);
        else
            Show(FlyoutType.Meta, _freeMessages, () => MessageFlyout.Create(SceneObject), default, null, Longest, flyout => flyout.ShowMessage(localizeAction, control));
    }
    public void ShowGenericMessage(Action<Localize> localizeAction, Vector3 worldPositionSource) => Create(worldPositionSource, flyout => localizeAction(flyout.Text));
    public void ShowGenericMessage(string messageTerm, SceneObject source) => ShowGenericMessage(text => text.Term = messageTerm, source);
    public void ShowGenericMessage(string messageTerm, Vector3 worldPositionSource) => Create(worldPositionSource, flyout => flyout.Text.Term = messageTerm);
    public void ShowGenericNonLocaMessage(string message, SceneObject source)
    {
        RiseOver(source);
        Create(PlaceOf(source), flyout => flyout.Label.Text = message);
    }

    /// <summary>Moves the texts above the source's canvas, as some popups lie above all pages.</summary>
    private void RiseOver(SceneObject source)
    {
        if (source != null && source != SceneObject && source.GetInParents<Canvas>(true) is { } page) Get<Canvas>()!.SortingOrder = Math.Max(Order, Math.Max(page.SortingOrder, page.Root.SortingOrder) + 1);
    }

    private Vector3 PlaceOf(SceneObject source) =>
        source != null && source.GetInParents<Canvas>(true) != null && source.Get<RectTransform>() is { } place ? Transform.ToWorld(new((place.OnScreen().Center - Display.Size / 2) / BattleShape.Unit, 0)) : default;

    public void ShowCheatOverrideMessage(Action onFinish) => Run(CheatOverride(onFinish));

    // Answers to taps that can't do anything
    public void ShowAbilityError(IBrokenTargetingRule brokenRule, Vector3 worldPositionSource, bool forHudUi)
    {
        // The board shows ranges itself, so that the message depends on where the target is.
        if (brokenRule.Type == TargetingRule.TargetIsInRange && !forHudUi) ShowOutOfRange(worldPositionSource);
        // A target that is too near has another message than one that is out of range.
        else if (brokenRule.Type.IsRangeRule()) Reach(text => KalnLocalization.Flyouts.AbilityError(brokenRule, text), worldPositionSource, forHudUi);
        else Sign(FlyoutType.BattleUser, default, text => KalnLocalization.Flyouts.AbilityError(brokenRule, text), worldPositionSource, Hint, Long, OfRefusal, is2d: forHudUi);
    }

    public void ShowOutOfRange(Vector3 worldPositionSource) => Reach(KalnLocalization.Flyouts.OutOfRange, worldPositionSource, forHudUi: false);
    public void ShowDeepstrikeOntoPowerUp(Vector3 worldPositionSource) => Reach(KalnLocalization.Flyouts.BattleFlyout_Deepstrike_PowerUp, worldPositionSource, forHudUi: false);
    public void ShowSelectEnemy(Vector3 worldPositionSource) => Reach(KalnLocalization.Flyouts.SelectEnemy, worldPositionSource, forHudUi: false);
    public void ShowSelectFriend(Vector3 worldPositionSource) => Reach(text => text.Term = "UI/BattleFlyout_SelectFriend", worldPositionSource, forHudUi: false);
    public void ShowNoTargetsInfRange(Vector3 worldPositionSource, bool forHudUi) => Reach(KalnLocalization.Flyouts.NoTargetsInRange, worldPositionSource, forHudUi);
    public void ShowNobodyToStrike(Vector3 worldPositionSource) => User("NobodyToStrike", worldPositionSource);
    public void ShowFriendAgain(Vector3 worldPositionSource) => User("FriendAgain", worldPositionSource);
    public void ShowCannotGo(Vector3 worldPositionSource, CannotGo why) => User($"CannotGo_{why}", worldPositionSource);
    public void ShowCannotStrike(Vector3 worldPositionSource, CannotStrike why, bool isOtherTileMarked = false)
    {
        var term = $"UI/BattleFlyout_CannotStrike_{why}";
        User(text => text.Show(isOtherTileMarked ? "UI/BattleFlyout_CannotStrike_UseMarked" : term, ("WHY", HudTexts.Get(term))), worldPositionSource);
    }
    public void ShowNoTargetsOnBoard(Vector3 worldPositionSource, bool forHudUi) => Reach(KalnLocalization.Flyouts.AbilityErrorGeneric, worldPositionSource, forHudUi);
    public void ShowNoActionsLeft(Vector3 worldPositionSource) => User(KalnLocalization.Flyouts.NoActionsLeft, worldPositionSource);
    public void ShowEnemyTurn(Vector3 worldPositionSource) => User(KalnLocalization.Flyouts.EnemyTurn, worldPositionSource);

    public void EndAnswers()
    {
        foreach (var flyout in _shown)
            if (flyout.IsAnswer) flyout.End();
    }

    public void ShowAmmoReductionFlyout(Vector3 position, int cost) => Sign(FlyoutType.BattleUser, RewardWidget.SignOf(ResourceType.machinesOfWarAmmo), text => text.SetRawText($"-{cost}"), position, Loss, Short, OfRefusal, is2d: true);

    // Events of the battle

    public void ShowHpAndArmorAndShieldChange(
        int healthDamage, int armorDamage, int shieldDamage, Vector3 worldPositionSource, bool wasBlocked, bool wasEvaded, bool wasWoundedBeforeHeal, DamageType? armorType,
        bool isFriend = true, Func<Vector3?>? thrown = null)
    {
        if (healthDamage == 0 && armorDamage == 0 && shieldDamage == 0 && !wasBlocked && !wasEvaded && !wasWoundedBeforeHeal) return;
        // Of many hits in a row only the latest ones are read, so that the numbers don't pile up.
        foreach (var earlier in _shown)
        {
            if (earlier is DamageHud && earlier.IsNear(worldPositionSource)) earlier.Hurry();
            else if (earlier is LocalizedTextImageFlyout { IsPointing: true }) earlier.EndOnceRead();
        }
        Show(
            FlyoutType.BattleSystem, _freeDamage, () => DamageHud.Create(SceneObject), worldPositionSource, _cameraRendering3D, OfNumber,
            flyout =>
            {
                flyout.ShowDamage(healthDamage, armorDamage, armorType ?? DamageType.Physical, shieldDamage, wasBlocked, wasEvaded, wasWoundedBeforeHeal, isFriend);
                (flyout.Weight, flyout.Thrown) = (Weigh(flyout), thrown);
                if (TakeBlow(worldPositionSource) is { } blow) flyout.Tell(blow);
            });
    }

    /// <summary>Takes what has just been told of a blow, so that its number tells it. Returns null if there was nothing.</summary>
    private Action<Localize>? TakeBlow(Vector3 at)
    {
        if (_blow is not { } told || _shown.Find(it => it is LocalizedTextImageFlyout { IsPointing: false, IsAnswer: false, IsNew: true } words && words.TellsBlow(told.Sign) && words.IsNear(at)) is not { } bubble) return null;
        bubble.Dismiss();
        return told.Write;
    }

    /// <summary>Moves what is told of a special blow aside when others are shown already. Only the first one stands exactly at its place.</summary>
    internal Vector3 RandomizeBattleFlyoutPositionIfNecessary(Vector3 position)
    {
        // Names are not counted, as they stand beside the acting unit and not at the target.
        var count = _activeFlyouts[(int)FlyoutType.BattleSystem] - _shown.Count(static flyout => flyout is LocalizedTextImageFlyout { IsPointing: true });
        if (count < 1) return position;
        var (x, z) = _quadrants[_quadrantsOrder[count % _quadrantsOrder.Length]];
        return new(position.X + Rng.Range(LeastAside, MostAside) * x, 0, position.Z + Rng.Range(LeastAside, MostAside) * z);
    }

    /// <summary>The size of a damage plate: stronger attacks have larger ones.</summary>
    private float Weigh(DamageHud number)
    {
        _heaviest = Math.Max(_heaviest, Math.Max(1, number.Total));
        return LeastWeight + (1 - LeastWeight) * MathF.Sqrt(number.Total / (float)_heaviest);
    }

    public void ShowCriticalAttack(Vector3 worldPositionSource) => Scattered(StatChange.LookOf(new("critDmg")).Sign, KalnLocalization.Flyouts.CriticalAttack, worldPositionSource);
    public void ShowOverkillAttack(Vector3 worldPositionSource) => Scattered("broken", KalnLocalization.Flyouts.OverkillAttack, worldPositionSource);
    public void ShowFled(Vector3 worldPositionSource) =>
        Sign(FlyoutType.BattleSystem, Own(KalnVisuals.Configuration?.UnitFledSprite) ?? Of(Gone, Hint), KalnLocalization.Flyouts.Fled, worldPositionSource, Hint, Short);
    public void ShowExecuted(Vector3 worldPositionSource) => System(Gone, KalnLocalization.Flyouts.Executed, worldPositionSource, Loss);
    public void ShowMissed(Vector3 worldPositionSource) => System("", KalnLocalization.Flyouts.Missed, worldPositionSource, Hint);

    public void ShowRefill(int drunkPctGained, Vector3 worldPositionSource)
    {
        if (drunkPctGained != 0) Show(FlyoutType.BattleSystem, _freeRefills, () => RefillHud.Create(SceneObject), worldPositionSource, _cameraRendering3D, Long, flyout => flyout.Show(drunkPctGained));
    }

    public void ShowAbility(Vector3 worldPositionSource, string abilityId, bool isActive, Transform? owner = null)
    {
        if (!NamesAbilities) return;
        var name = HudTexts.AbilityName(abilityId);
        worldPositionSource -= LocalizedTextImageFlyout.HeadHeight;
        if (_shown.Exists(it => it is LocalizedTextImageFlyout sign && sign.Repeat(name, worldPositionSource))) return;
        if (FindName(worldPositionSource) == null) Show();
        else Run(ShowAfterOthers());

        void Show() => Sign(FlyoutType.BattleSystem, (KalnVisuals.AbilitySprite(abilityId, isActive), Color.White), text => text.SetRawText(name), worldPositionSource, Hint,
            OfName, SizeOfName, isPointing: true, owner);

        // Two bubbles at one unit would hide it.
        System.Collections.IEnumerator ShowAfterOthers()
        {
            while (FindName(worldPositionSource) is { } before)
            {
                before.EndOnceRead();
                yield return null;
            }
            Show();
        }
    }

    private PoolableFlyout? FindName(Vector3 at) => _shown.Find(it => it is LocalizedTextImageFlyout { IsPointing: true } && it.IsNear(at));

    public void ShowEffectLevelIncreased(Vector3 worldPositionSource, EffectType effect, int amount)
    {
        if (NamesAbilities) QueueOrStartFlyout(() => Sign(FlyoutType.BattleSystem, Of(effect), text => KalnLocalization.Flyouts.EffectLevelIncrease(text, effect, amount), worldPositionSource, Gain, Short));
    }

    public void ShowEffectLevelDecreased(Vector3 worldPositionSource, EffectType effect, int amount)
    {
        if (NamesAbilities) QueueOrStartFlyout(() => Sign(FlyoutType.BattleSystem, Of(effect), text => KalnLocalization.Flyouts.EffectLevelDecrease(text, effect, amount), worldPositionSource, Loss, Short));
    }

    public void ShowResource(ResourceType resourceType, int amount, Vector3 worldPositionSource) => Sign(
        FlyoutType.BattleSystem, RewardWidget.SignOf(resourceType), text => text.SetRawText($"{(amount > 0 ? "+" : "")}{KalnLocalization.Resources.FormatAmount(amount)}"), worldPositionSource, Armour, Short, OfRefusal, is2d: true);
    public void ShowPowerUpFlyout(TriggeredAbilityType powerUp, bool isOfUse, Vector3 worldPositionSource)
    {
        if (!NamesAbilities) return;
        Message(FlyoutType.BattleSystem, worldPositionSource, text =>
        {
            if (!isOfUse) text.Term = $"UI/{powerUp}_Flyout_NoUse";
            else if (Terms.Has($"UI/{powerUp}_Flyout")) KalnLocalization.Flyouts.PowerUp(powerUp, text);
            else text.Term = $"Abilities/{powerUp}_Name";
        });
    }

    public void ShowWalkingOnTileWithEffectFlyout(EffectType effectType, Vector3 worldPositionSource) =>
        Message(FlyoutType.BattleSystem, worldPositionSource, text => KalnLocalization.Flyouts.WalkingOnTileWithEffect(effectType, text));
    public void ShowGenericBattleMessage(Action<Localize> localizeAction, Vector3 worldPositionSource) =>
        Message(FlyoutType.BattleSystem, worldPositionSource, localizeAction);
    public void ShowGenericBattleMessage(Action<Localize> localizeAction, SceneObject source) => ShowGenericBattleMessage(localizeAction, source.Transform.Position);
    public void ShowGenericDebugBattleMessage(string text, Vector3 worldPositionSource) => ShowGenericBattleMessage(it => it.SetRawText(text), worldPositionSource);
    public void ShowTileFlyout(Action<Localize> localizeAction, Sprite sprite, Vector3 worldPositionSource) =>
        Sign(FlyoutType.BattleSystem, (sprite, Color.White), localizeAction, worldPositionSource, Hint, Long);
    public void ShowScore(Vector3 worldPosition, int score) => Sign(FlyoutType.BattleUser, Of("star", Armour), text => text.SetRawText($"Score: {score}"), worldPosition, Armour, Short, OfRefusal);

    private void User(string term, Vector3 at) => User(text => text.Term = $"UI/BattleFlyout_{term}", at);
    private void User(Action<Localize> write, Vector3 at) => Message(FlyoutType.BattleUser, at, write);
    private void Reach(Action<Localize> write, Vector3 at, bool forHudUi) => Sign(FlyoutType.BattleUser, Own(KalnVisuals.Configuration?.FlyoutVisuals.OutOfRange) ?? Of("aim", Hint), write, at, Hint, Long, OfRefusal, is2d: forHudUi);
    private void System(string sign, Action<Localize> write, Vector3 at, string color, float seconds = Short) =>
        Sign(FlyoutType.BattleSystem, sign == "" ? default : Of(sign, color), write, at, color, seconds);

    /// <summary>Tells of a special blow. When many fall at once, one bubble speaks for all around it.</summary>
    private void Scattered(string sign, Action<Localize> write, Vector3 at)
    {
        var look = Of(sign, Armour);
        if (_shown.FindLast(it => it is DamageHud && it.IsNear(at)) is DamageHud { IsNew: true } number)
        {
            number.Tell(write);
            PlaceNumber(number);
            return;
        }
        _blow = (look.Item1, write);
        foreach (var before in _shown)
        {
            if (before is not LocalizedTextImageFlyout { IsPointing: false, IsAnswer: false } words || !words.IsNear(at) && !(words.TellsBlow(look.Item1) && words.IsNear(at, Around))) continue;
            if (words.TellsBlow(look.Item1) && words.IsNew) return;
            words.End();
        }
        Sign(FlyoutType.BattleSystem, look, write, at, Armour, Short, OfBlow, scattered: RandomizeBattleFlyoutPositionIfNecessary(at));
    }

    private void Sign(FlyoutType type, (Sprite?, Color) sign, Action<Localize> write, Vector3 at, string color, float seconds, float size = 36, bool isPointing = false, Transform? owner = null, bool is2d = false,
        Vector3? scattered = null) =>
        Show(type, _freeSigns, () => LocalizedTextImageFlyout.Create(SceneObject), at, is2d ? null : _cameraRendering3D, seconds, flyout => flyout.ShowWords(sign, size, color, write, isPointing, owner), scattered);

    private static (Sprite?, Color)? Own(Sprite? sprite) => sprite == null ? null : (sprite, Color.White);
    private static (Sprite?, Color) Of(string sign, string color) => (Engine.Views.Theme.Icon(sign), Engine.Views.Theme.Color(color));

    /// <summary>The icon of an effect, the same as over the unit, where many effects share one.</summary>
    private static (Sprite?, Color) Of(EffectType effect) =>
        ((StaticBattleRules.Effect.IsUnitEffectShownAsGenericBuff(effect) ? KalnVisuals.UnitViewEffectSprite(ViewEffectType.GenericBuff)
            : StaticBattleRules.Effect.IsUnitEffectShownAsGenericDebuff(effect) ? KalnVisuals.UnitViewEffectSprite(ViewEffectType.GenericDebuff) : null) ?? KalnVisuals.UnitEffectSprite(effect), Color.White);

    /// <summary>Shows a text on a plate: over the board it could not be read among numbers and figures of all colours.</summary>
    private void Message(FlyoutType type, Vector3 at, Action<Localize> write) => Sign(type, default, write, at, Hint, Long, OfRefusal);

    private void Create(Vector3 at, Action<PoolableFlyout> initialise) =>
        Show(FlyoutType.Meta, _free, Make, at, null, Long, flyout =>
        {
            (flyout.Label.Color, flyout.Label.FontSize) = (Engine.Views.Theme.Color(Hint), 66);
            initialise(flyout);
            // The text has one line and is made smaller when the window is too narrow.
            var (width, room) = (flyout.Label.PreferredSize.X, ((RectTransform)Transform).Rect.Width - 2 * Edge);
            if (width > room) flyout.Label.FontSize *= room / width;
        });

    /// <param name="scattered">The place where the text stands, if it is not above the point to which it belongs.</param>
    private void Show<T>(FlyoutType type, Stack<T> spare, Func<T> make, Vector3 at, Camera? camera, float seconds, Action<T> initialise, Vector3? scattered = null) where T : PoolableFlyout
    {
        // A text may have waited in a queue until the battle was over, or a closed page may still call.
        if (this == null || _activeFlyouts[(int)type] >= _maxFlyouts[(int)type] || camera is not null && camera == null) return;
        _activeFlyouts[(int)type]++;
        var flyout = spare.TryPop(out var free) && free != null ? free : make();
        flyout.OnFinished = () =>
        {
            _activeFlyouts[(int)type]--;
            _shown.Remove(flyout);
            spare.Push(flyout);
        };
        var parent = camera is null ? Transform : _overBoard;
        flyout.Transform.SetParent(parent, false);
        // A later bubble stands further away, so that its tail has to pass behind the earlier ones.
        flyout.Transform.SiblingIndex = flyout is LocalizedTextImageFlyout ? 0 : parent.ChildCount - 1;
        flyout.SceneObject.SetActive(true);
        flyout.IsAnswer = type == FlyoutType.BattleUser;
        initialise(flyout);
        // Without a camera the text belongs to the battle's interface, whose units have another size.
        flyout.Show(camera is null ? at * (BattleShape.Unit / Get<Canvas>()!.ScaleFactor) : at, camera, seconds);
        if (type == FlyoutType.BattleUser && _shown.Exists(before => before.AnswersAgain(flyout)))
        {
            flyout.Dismiss();
            return;
        }
        var unit = PixelsOfUnit;
        if (flyout is DamageHud number)
        {
            PlaceNumber(number);
            number.FollowUnit();
        }
        else if (scattered is { } place)
        {
            // What several blows tell stands one above the other over the head, and a little aside.
            var over = flyout.Over(Vector3.Lerp(at, place, Attached));
            flyout.StandAt(_room.Near(new(over.X, _room.TopOf(flyout.About, unit), over.Width, over.Height), flyout.About, unit, Taken));
        }
        else if (flyout is LocalizedTextImageFlyout { IsPointing: true, LooksForRoom: true } name)
        {
            (var corner, name.IsClose) = _room.ForName(name.About, name.OnScreen.Size, unit, Taken);
            name.StandAt(corner);
        }
        else if (flyout.LooksForRoom) flyout.StandAt(_room.Find(flyout.About, flyout.OnScreen.Size, unit, Taken));
        _shown.Add(flyout);
        // Whatever is told next has to find the earlier numbers where they will be.
        if (flyout is DamageHud) PushUp();
    }

    private float PixelsOfUnit => Display.Size.X / ((RectTransform)Transform).Rect.Width;

    private void PlaceNumber(DamageHud number)
    {
        number.FitInto(_room);
        if (BattleShape.IsWide && _shown.FindLast(it => it is DamageHud && it != number && it.IsAboutSame(number)) is { } earlier)
        {
            number.Follow(earlier);
            StepAside();
            return;
        }
        var (size, unit, others) = (number.OnScreen.Size, PixelsOfUnit, Taken.Except([number.OnScreen]));
        // In a narrow window the next row begins directly over the head.
        number.StandAt(BattleShape.IsWide ? _room.ForNumber(number.About, size, unit, others) : _room.Near(new(_room.Over(number.About, size, unit), size), number.About, unit, others));
        if (BattleShape.IsWide) StepAside();

        // Earlier numbers of the same unit make room themselves.
        void StepAside()
        {
            var wanted = number.OnScreen;
            var corner = _room.InRow(wanted, PixelsOfUnit, _shown.Where(it => it != number && !(it is DamageHud && it.IsAboutSame(number))).Select(static it => it.OnScreen));
            if (corner != wanted.Min) number.StandAt(corner);
        }
    }

    private PoolableFlyout Make()
    {
        var label = Shape.New<TextLabel>("Flyout", "number.center", SceneObject).Place(Align.LowerLeft, 0, 0);
        (label.Wrap, label.Alignment, label.OutlineWidth, label.FontSize) = (false, Align.MiddleCenter, 5, 66);
        (label.MaxSize, label.OutlineColor, label.RectTransform.Pivot) = (0, Engine.Views.Theme.Color("ink"), new(0.5f, 0));
        label.RectTransform.SizeDelta = new(700, 80);
        var flyout = label.SceneObject.Add<PoolableFlyout>();
        (flyout.Label, flyout.Text, flyout.Group) = (label, label.SceneObject.Add<Localize>(), label.SceneObject.Add<CanvasGroup>());
        return flyout;
    }

    private void QueueOrStartFlyout(Action show)
    {
        _queuedFlyouts.Enqueue(show);
        if (_queueRoutine is null or { Done: true }) _queueRoutine = Run(ShowQueueableFlyout());
    }

    private System.Collections.IEnumerator ShowQueueableFlyout()
    {
        while (_queuedFlyouts.TryDequeue(out var show))
        {
            show();
            yield return new WaitSeconds(BetweenQueued);
        }
    }

    private System.Collections.IEnumerator CheatOverride(Action onFinish)
    {
        yield return new WaitSeconds(1);
        for (var i = 0; i < 2; i++)
        {
            ShowGenericNonLocaMessage("CHEAT OVERRIDE", SceneObject);
            yield return new WaitSeconds(0.5f);
        }
        onFinish?.Invoke();
    }
}
