using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The data of a unit's card. A list keeps them while the card itself shows another entry.</summary>
public sealed class HeroWidgetData
{
    public IUnitModel? unitModel;
    public Action<HeroWidgetData, IUnitModel>? onHeroTapped;

    /// <summary>Called when a mouse rests on the card.</summary>
    public Action<IUnitModel>? onRested;
    public ButtonSoundGlobalConfigType buttonSoundType = ButtonSoundGlobalConfigType.Tooltip;

    /// <summary>Whether a dot shows how much of the unit can be improved.</summary>
    public bool showGreenDot;

    /// <summary>Whether the unit is shown as a reward, which is not marked as locked.</summary>
    public bool isRewardPreview;

    /// <summary>The upgrade to which the dot is limited; null for all improvements.</summary>
    public string? showGreenDotForUpgradeId;
    public CustomGreenDotData? customGreenDot;
    public Sprite? unitSprite;
    public bool showShardsAmount;

    /// <summary>Whether a bar shows the progress towards unlocking the unit or towards its next star.</summary>
    public bool showUnlockProgressBar;

    /// <summary>Whether the shards of an event that brings the unit are counted.</summary>
    public bool considerEventShards;

    /// <summary>Highlights the unit if it is fully improved for this rarity, in stars, abilities, rank and items. Null for no highlight.</summary>
    public UnitRarity? showMaxedOutEffectIfMaxedOut;
    public bool isMachineOfWar;
    public (int Maximum, int Remaining)? Health;
    public List<MachineOfWarEventEnhancementType>? MowEnhancements;
    public HeroWidget.Options Options;

    /// <summary>The card that shows the data now; null for none.</summary>
    internal HeroWidget? Widget;

    public bool IsSelectionVisible { get; set; }

    public void SetSelectionVisibility(bool isVisible)
    {
        IsSelectionVisible = isVisible;
        Bound?.SetSelectionVisibility(isVisible);
    }

    public void UpdateHealth(int remainingHealth, bool animate, bool updateDeathState)
    {
        Bound?.UpdateHealth(remainingHealth, animate);
        if (remainingHealth > 0 && updateDeathState) Bound?.LoadDeath(false);
    }

    public void UpdateHealthPreview(int remainingHealth, bool animate, bool updateDeathState)
    {
        Bound?.UpdateHealthPreview(remainingHealth, animate);
        if (updateDeathState) Bound?.LoadDeath(remainingHealth == 0);
    }

    public void HandleOnHeroTapped(IUnitModel unit) => onHeroTapped?.Invoke(this, unit);

    private HeroWidget? Bound => Widget == null ? null : Widget;
}

/// <summary>Defines what the card's dot shows.</summary>
public sealed record CustomGreenDotData(Func<ImprovementState> GetImprovementState, Func<bool> ShowNumber);
