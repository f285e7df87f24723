using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The boss, what this battle has done to it, and the rounds that are left.</summary>
public sealed class GuildBossHud : GameModeScreen
{
    /// <summary>Of an upright window: what covers the far end of the board, also where guards stand on high ground.</summary>
    public const float CoveredShare = 0.12f;

    /// <summary>In units of the interface: what it takes above a board that lies across.</summary>
    public const float Height = 140;

    /// <summary>Right below the portraits: a boss has few guards, whose faces fit into one row.</summary>
    private new const float Top = -232;

    protected override float Uppermost => Top + 8;

    internal Image BossPortrait = null!;
    internal TextLabel RemainingRoundsText = null!;
    internal Localize TurnsLeftText = null!;
    internal UIPunchAnimation RemainingRoundsAnimation = null!;
    internal GuildBossIngameHealthBar HealthBar = null!;
    private int _healthAtBeginningOfBattle, _currentRemainingRounds = -1, _remainingHp;
    private bool _hasBegun;

    /// <summary>For whoever reads about a unit, when this is out of the way.</summary>
    internal string? HealthInWords => _remainingHp <= 0 ? null : HudTexts.Get("UI/GuildBoss_HealthLeft", ("AMOUNT", Numbers.Write(_remainingHp)));

    public void Init()
    {
        UpdateRemainingRounds(-1);
        HealthBar.Init(TooltipManager);
    }

    public void Show(string bossUnitIdWithoutLevel, int remainingRounds, int maxHp, int remainingHp)
    {
        SetHidden(false);
        _healthAtBeginningOfBattle = _remainingHp = remainingHp;
        HealthBar.Show(maxHp, remainingHp, damageDealt: 0, showFullHealth: false);
        LoadPortrait(bossUnitIdWithoutLevel);
        UpdateRemainingRounds(remainingRounds);
        _hasBegun = false;
    }

    public void UpdateRemainingRounds(int rounds)
    {
        if (rounds != _currentRemainingRounds)
        {
            RemainingRoundsAnimation.Trigger();
            SoundPlayer.Instance?.OnGuildBossTurnCounter();
        }
        (_currentRemainingRounds, _hasBegun) = (rounds, true);
        RemainingRoundsText.Text = $"{rounds}";
        KalnLocalization.GuildBoss.GuildBossEnemyHud_Turns(TurnsLeftText, rounds);
    }

    public void UpdateRemainingHealth(int remainingHp)
    {
        var healed = remainingHp - _remainingHp;
        _remainingHp = remainingHp;
        HealthBar.UpdateHealth(_healthAtBeginningOfBattle - remainingHp);
        // Or the player's damage would run back without a word. Before the first round the boss only gets what is left of its health.
        if (healed > 0 && _hasBegun) FlyoutManager?.ShowGenericMessage(text => text.Show("UI/GuildBoss_Healed", ("AMOUNT", Numbers.Write(healed))), HealthBar.SceneObject);
    }

    public void LoadPortrait(string bossUnitId) => BossPortrait.Sprite = KalnVisuals.UnitRoundPortraitSprite(bossUnitId);

    protected override void Build()
    {
        GuiId = GuiId.GuildBossHud;
        (RemainingRoundsText, TurnsLeftText, RemainingRoundsAnimation) = Rounds(Place, Align.UpperRight, -24, Top + 8);
        var card = Panel("card.enemy", Place, Align.UpperLeft, 24, Top, 860, 116);
        BossPortrait = At(Shape.New<Image>("Boss", "icon", card), Align.MiddleLeft, 10, 0, 96, 96);
        Shape.New<Image>("Frame", "frame.enemy", BossPortrait).Stretch(-3, -3, -3, -3);
        HealthBar = GuildBossIngameHealthBar.Create(card, 710);
        At(HealthBar, Align.MiddleRight, -16, 0, 710, 60);
    }
}
