/*
 * Introduces the two players of a live match before it begins. OnCreated builds all parts and
 * hands the layout to a callback that follows the window shape; Init with the services then passes
 * the widget pool to both player containers, which must happen before Show, as they take their
 * avatars from it. Show decides which container holds the own player and fills in names, colours,
 * title and rarity. HideInternal gives the avatars back to the pool, so a Show after it takes new
 * ones.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows both players above the board, and who begins, until both devices are ready.</summary>
public sealed class SyncPvpOpeningSequence : AnimatedScreen
{
    /// <summary>The animation of the players. Positions are places on the screen, all times are in seconds.</summary>
    public sealed class SyncPvpOpeningSequenceAnimationConfig
    {
        public RectTransform EnemyPlayerStartPosition = null!, EnemyPlayerCenterPosition = null!, EnemyPlayerEndPosition = null!, FriendlyPlayerStartPosition = null!, FriendlyPlayerCenterPosition = null!, FriendlyPlayerEndPosition = null!;
        public float SecondsToWaitInitially = 0.3f, SecondsToFadeIn = 0.25f, SecondsToShow = 3, SecondsToFlyOut = 0.3f, SecondsToFadeOut = 0.3f, FadeInCoinTextDelay = 1, FadeInCoinTextDuration = 0.25f;
        public Ease FadeInType = Ease.ExpoIn, FlyOutType = Ease.Linear, FadeOutType = Ease.ExpoIn, FadeInCoinType = Ease.ExpoIn;
        public Curve FlyinAnimationCurve = null!;
    }

    private static readonly Color _friendlySky = Theme.Color("own-62/82"), _enemySky = Theme.Color("enemy-66/82");
    private const int Order = 870;
    /// <summary>
    /// Apart is the distance of a player from the middle in a tall window, so the two stand 720
    /// apart. The Wide values replace it when the players stand side by side: both 160 below the
    /// middle, title and light 260 above it.
    /// </summary>
    private const float Apart = 360, Beyond = 1500, WideBelow = -160, WideAbove = 260, WidestAside = 800, LightSize = 1500;

    internal SyncPvpOpeningSequenceAnimationConfig AnimationConfig = null!;
    internal SoundEvent StartMatchSound = new() { wwiseEvent = "syncPvpStartSword" };
    internal CanvasGroup CanvasGroup = null!;
    internal CanvasGroup[] WhoGoesFirstCanvasGroups = null!;
    internal SyncPvpOpeningSequencePlayerContainer BottomPlayer = null!, TopPlayer = null!;
    internal SyncPvpMatchTitle MatchTitle = null!;
    internal Localize RarityLocalize = null!;
    internal Color StartingPlayerCoinFXFriendlyColor = Theme.Color("own+35"), StartingPlayerCoinFXEnemyColor = Theme.Color("enemy+20");
    internal SceneObject FxContainer = null!;
    private Image _skyAbove = null!, _skyBelow = null!;
    private SoundPlayer? _soundPlayer;

    /// <summary>
    /// The containers merely store the pool here and use it at their first Show, so this has to run
    /// before that.
    /// </summary>
    public override void Init(MenuSystems? services)
    {
        base.Init(services!);
        GuiId = GuiId.SyncPvpOpeningSequence;
        BottomPlayer.Init(WidgetPool);
        TopPlayer.Init(WidgetPool);
    }

    public void Init(SoundPlayer soundPlayer) => _soundPlayer = soundPlayer;

    /// <summary>The beginning player stands below. In a wide window each player stands at the side of the own heroes.</summary>
    public void Show(
        string? friendlyName, AvatarData friendlyAvatar, string? enemyName, AvatarData enemyAvatar, bool iAmStarting, SyncPvpMatchType matchType, SyncPvpRuleSet ruleSet, UnitRarity rarity,
        bool supportsMachinesOfWar, bool isFactionWar)
    {
        ImmediatelyShow();
        // In a tall window the place tells who begins: the own player is below when starting and
        // above when not. In a wide one the bottom container stands on the left, so the own player
        // goes there whoever begins.
        var isBelow = iAmStarting || BattleShape.IsWide;
        var (own, other) = isBelow ? (BottomPlayer, TopPlayer) : (TopPlayer, BottomPlayer);
        own.Show(friendlyName, friendlyAvatar, isEnemy: false, iAmStarting, StartingPlayerCoinFXFriendlyColor);
        // The negated flag makes sure that exactly one of the two shows the coin.
        other.Show(enemyName, enemyAvatar, isEnemy: true, !iAmStarting, StartingPlayerCoinFXEnemyColor);
        (_skyAbove.Color, _skyBelow.Color) = isBelow ? (_enemySky, _friendlySky) : (_friendlySky, _enemySky);
        // The name of the enum member is part of the term, so a renamed or new rarity needs a
        // matching text.
        RarityLocalize.Show($"UnitDetails/ColouredRarityName_{rarity}");
        MatchTitle.Show(matchType, ruleSet, supportsMachinesOfWar, isFactionWar);
        _soundPlayer?.PlaySfx(StartMatchSound);
        FxContainer.SetActive(true);
    }

    protected override void OnCreated()
    {
        BuildCanvas(Order);
        BattleShape.Scale(Get<CanvasScaler>()!);
        CanvasGroup = SceneObject.Add<CanvasGroup>();
        var dusk = Shape.New<Image>("Dusk", "scrim", this).Stretch();
        (dusk.Color, dusk.RaycastTarget) = (Theme.Color("night/60"), true);
        (_skyAbove, _skyBelow) = (Half(), Half());
        var light = Place(0, 0);
        Parts.Light("gold/60", light, Align.MiddleCenter, 0, 0, LightSize, LightSize, "rays").Spin();
        FxContainer = light.SceneObject;
        var (above, below) = (Place(0, 0), Place(0, 0));
        TopPlayer = SyncPvpOpeningSequencePlayerContainer.Create("TopPlayer", above, Align.MiddleRight);
        BottomPlayer = SyncPvpOpeningSequencePlayerContainer.Create("BottomPlayer", below, Align.MiddleLeft);
        var centre = At(Shape.New<RectTransform>("Match", "", this), Align.MiddleCenter, 0, 0, 1080, 130);
        MatchTitle = SyncPvpMatchTitle.Create(centre, 760);
        At(MatchTitle, Align.MiddleCenter, 0, 0, 760, 128);
        RarityLocalize = LabelExtensions.Term("Rarity", "heading.center", Panel("card", centre, Align.LowerCenter, 0, -70, 300, 68), Align.MiddleCenter, 0, 0, 280, 54);
        WhoGoesFirstCanvasGroups = [BottomPlayer.WhoGoesFirst, TopPlayer.WhoGoesFirst];
        // The places are offsets from the middle of the screen. The end places are 1500 - 360 =
        // 1140 up or down, which together with the 360 between a holder and the middle gives 1500.
        AnimationConfig = new()
        {
            EnemyPlayerStartPosition = Place(Beyond, 0), EnemyPlayerCenterPosition = Place(0, 0), EnemyPlayerEndPosition = Place(0, Beyond - Apart),
            FriendlyPlayerStartPosition = Place(-Beyond, 0), FriendlyPlayerCenterPosition = Place(0, 0), FriendlyPlayerEndPosition = Place(0, Apart - Beyond),
            // The players arrive quickly and then hardly move.
            FlyinAnimationCurve = new((0, 0), (0.14f, 0.975f), (0.9f, 0.998f), (1, 1)),
        };
        // The holders start at the middle and the sky halves cover everything, so their places
        // come from this callback. It moves one anchor of each half: in a tall window the upper
        // half begins at 0.5 of the height, in a wide one it becomes the right half and begins at
        // 0.5 of the width.
        BattleShape.Follow(this, isWide =>
        {
            // A quarter of the window width, counted in canvas units, puts a player in the middle
            // of its half. At 2400 units that is 600; from 3200 units on the limit of 800 holds.
            var aside = MathF.Min(Display.Size.X / BattleShape.Unit / 4, WidestAside);
            (above.AnchoredPosition, below.AnchoredPosition) = isWide ? (new Vector2(aside, WideBelow), new Vector2(-aside, WideBelow)) : (new Vector2(0, Apart), new Vector2(0, -Apart));
            centre.AnchoredPosition = light.AnchoredPosition = new(0, isWide ? WideAbove : 0);
            (_skyAbove.RectTransform.AnchorMin, _skyBelow.RectTransform.AnchorMax) = isWide ? (new Vector2(0.5f, 0), new Vector2(0.5f, 1)) : (new Vector2(0, 0.5f), new Vector2(1, 0.5f));
        });
        SceneObject.SetActive(false);

        Image Half()
        {
            var half = Shape.New<Image>("Sky", "scrim", this).Stretch();
            half.RaycastTarget = false;
            return half;
        }

        RectTransform Place(float x, float y) => At(Shape.New<RectTransform>("Position", "", this), Align.MiddleCenter, x, y, 0, 0);
    }

    protected override void HideInternal()
    {
        base.HideInternal();
        BottomPlayer.Hide();
        TopPlayer.Hide();
        FxContainer.SetActive(false);
    }
}

/// <summary>A player in the opening sequence.</summary>
public sealed class SyncPvpOpeningSequencePlayerContainer : Behaviour
{
    private const float Width = 1032, Height = 330, Avatar = 250;

    internal PlayerAvatarWidget AvatarPrefab = null!;
    internal RectTransform AvatarContainer = null!;
    internal TextLabel NameText = null!;
    internal Localize BannerText = null!;
    internal Image Frame = null!, Banner = null!, CoinFXImage = null!;
    internal Sprite? FrameGreen = Theme.Sprite("card.own"), FrameRed = Theme.Sprite("card.enemy"), BannerGreen = Theme.Sprite("button.info"), BannerRed = Theme.Sprite("button.danger");
    internal SceneObject Coin = null!;
    internal CanvasGroup WhoGoesFirst = null!;
    private PlayerAvatarWidget? _currentAvatar;
    private IWidgetPool _widgetPool = null!;

    public void Init(IWidgetPool? widgetPool) => _widgetPool = widgetPool!;

    public void Show(string? name, AvatarData avatar, bool isEnemy, bool isStarting, Color coinFXColor)
    {
        SceneObject.SetActive(true);
        // A repeated Show without Hide keeps the avatar that it has, so none is taken twice.
        if (_currentAvatar == null) _currentAvatar = _widgetPool.GetTrackedInstance(this, GuiId.SyncPvpBattleHud, AvatarPrefab, AvatarContainer);
        _currentAvatar.Show(avatar, isTappable: true);
        NameText.Text = PlayerText.Of(name);
        (Banner.Sprite, Frame.Sprite) = isEnemy ? (BannerRed, FrameRed) : (BannerGreen, FrameGreen);
        // The banner is filled for the player who does not begin, too; Coin, its parent, keeps it
        // out of sight.
        KalnLocalization.SyncPvp.OpeningSequenceGoesFirstBannerText(BannerText, isEnemy);
        CoinFXImage.Color = coinFXColor;
        Coin.SetActive(isStarting);
    }

    /// <summary>
    /// Gives the avatar back and forgets it, as the pool may hand it to another owner. A second
    /// call does nothing.
    /// </summary>
    public void Hide()
    {
        if (_currentAvatar != null) _currentAvatar.ReturnToPool();
        _currentAvatar = null;
    }

    /// <param name="side">The side of the picture. The other parts stand beside it.</param>
    public static SyncPvpOpeningSequencePlayerContainer Create(string name, EngineObject parent, Align side)
    {
        // A side other than MiddleLeft counts as right. The factor way mirrors the horizontal
        // offsets: the picture stands 40 from the left edge or -40 from the right one.
        var isLeft = side == Align.MiddleLeft;
        var (way, above, below) = isLeft ? (1, Align.UpperLeft, Align.LowerLeft) : (-1, Align.UpperRight, Align.LowerRight);
        var place = At(Shape.New<RectTransform>(name, "", parent), Align.MiddleCenter, 0, 0, Width, Height);
        var it = place.SceneObject.Add<SyncPvpOpeningSequencePlayerContainer>();
        it.Frame = Shape.New<Image>("Frame", "card.own", place).Stretch();
        it.AvatarPrefab = PoolableWidget.CreateTemplate<PlayerAvatarWidget>(it, Avatar, Avatar);
        it.AvatarContainer = Slot("Avatar", place, side, 40 * way, 0, Avatar, Avatar);
        // The picture ends at 40 + 250 = 290 and the name begins at 340. With a width of 1032 -
        // 380 = 652 it ends at 992, which leaves 40 at the far edge as well.
        it.NameText = Text("", "display", place, above, 340 * way, -36, Width - 380, 120, side);
        // The coin and its text are shown for the beginning player.
        var first = At(Shape.New<RectTransform>("WhoGoesFirst", "", place), below, 340 * way, 44, Width - 380, 104);
        it.WhoGoesFirst = first.SceneObject.Add<CanvasGroup>();
        it.Coin = Shape.New<RectTransform>("Coin", "", first).Stretch().SceneObject;
        it.Banner = Panel("button.info", it.Coin, side, 46 * way, 0, 420, 84);
        it.BannerText = LabelExtensions.Term("Words", "heading.center", it.Banner, Align.MiddleCenter, 30 * way, 3, 330, 66);
        // This tinted plate is 14 larger both ways than the gold one on it and starts 7 further
        // out, which leaves a coloured rim of 7 all around.
        it.CoinFXImage = Panel("plate.pale", it.Coin, side, -7 * way, 0, 114, 106);
        Panel("plate.gold", it.Coin, side, 0, 0, 100, 92);
        Sign("sword", "gold", it.Coin, side, 22 * way, 0, 56);
        return it;
    }
}
