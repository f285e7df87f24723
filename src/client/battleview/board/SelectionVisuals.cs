#nullable disable annotations
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The one mark on the board that asks for confirmation.</summary>
public interface IConfirmationCheckmark
{
    void ShowAttackOrAbilityConfirmation(Vector3 position, Quaternion rotation, IUnitAbility ability, int numFeet);
    void ShowMoveConfirmation(TileView tileView);
    void ShowAbilityConfirmation(TileView tileView);
    void Hide();

    /// <summary>Hides the mark and keeps it hidden until called with false.</summary>
    void ForceHide(bool isHidden);
}

/// <summary>Knows the tile that holds the confirmation mark.</summary>
public interface IKalnTileViews
{
    void ShowConfirmationCheckmark(TileView tile, bool showAsAbilityCheckmark);

    /// <summary>Does nothing when another tile holds the mark.</summary>
    void HideConfirmationCheckmark(TileView tile);
    bool HasConfirmationCheckmark(TileView tile);
}

/// <summary>The ring below a unit.</summary>
public sealed class UnitSelectionVisualization : Behaviour
{
    public EntityId EntityId { get; set; }

    public void SetPlayerIndex(int index) { }
    public void SetNumFeet(int numFeet) { }
    public void SetMachine() { }
    public void HighlightAsSelectable() { }
    public void ShowAsUsable() { }
    public void ShowAsSelected(bool bumpAnimation) { }
    public void ShowAsCanSelfCast() { }
    public void ShowBaseHex() { }
    public void ShowAsEnemyInspected() { }
    public void ShowAsOwnUnitInspected() { }
    public void ShowAsAvailableAttackTarget() { }
    public void ShowAsAvailableAbilityTarget() { }
    public void ShowAsPossibleAttackTarget() { }
    public void ShowAsPossibleAbilityTarget() { }
    public void HideAdditional() { }
    public void ShowAsAiTurn() { }
    public void HideAll() { }
}

/// <summary>What lies over a tile.</summary>
public sealed class TileSelectionVisualization : Behaviour
{
    public void Show(Material material) { }
    public void HideGeneralOverlay() { }
    public void ShowAttackableZoneOfTerror() { }
    public void ShowAbilityZoneOfTerror() { }
    public void HideZoneOfTerror() { }
    public void ShowAbilityAreaOfEffect() { }
    public void HideAbilityAreaOfEffect() { }
    public void ShowObscuredOverlay() { }
    public void HideObscuredOverlay() { }
    public void ShowFinalMovementTileOverlay() { }
    public void HideFinalMovementTileOverlay() { }
    public void ShowMovementRange() { }
    public void HideMovementRange() { }
    public void ShowAsAbilityActivatable() { }
    public void ShowAsInspected() { }
    public void ShowAsPossibleAbility() { }
    public void HideAdditional() { }
}

/// <summary>The confirmation mark as it stands on the board.</summary>
public sealed class ConfirmationCheckmarkView : Behaviour;
