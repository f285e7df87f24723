namespace KalnBattle;

// Positions are the same here only with their tiles in the same order: the first one is the main tile, and changes the answers.

/// <summary>The question whom an ability can target from a position.</summary>
public readonly struct ValidTargetsKey(EntityId attackerId, UnitPosition fromPosition, ActiveAbilityType activeAbilityType) : IEquatable<ValidTargetsKey>
{
    private readonly EntityId _attackerId = attackerId;
    private readonly UnitPosition _fromPosition = fromPosition;
    private readonly ActiveAbilityType _activeAbilityType = activeAbilityType;

    public bool Equals(ValidTargetsKey other) =>
        _attackerId == other._attackerId && _activeAbilityType == other._activeAbilityType && _fromPosition.HasSameTilesInOrder(other._fromPosition);

    public override bool Equals(object? other) => other is ValidTargetsKey key && Equals(key);
    public override int GetHashCode() => unchecked((((int)_attackerId * 397) ^ _fromPosition.GetHashCode()) * 397 ^ (int)_activeAbilityType);
}

/// <summary>The question what a normal attack would do.</summary>
public readonly struct DamagePredictionKey(EntityId attackerId, EntityId secondEntityId, UnitPosition attackerPosition, bool bypassArmor)
    : IEquatable<DamagePredictionKey>
{
    private readonly EntityId _attackerId = attackerId;
    private readonly EntityId _secondEntityId = secondEntityId;
    private readonly UnitPosition _attackerPosition = attackerPosition;
    private readonly bool _bypassArmor = bypassArmor;

    public bool Equals(DamagePredictionKey other) =>
        _attackerId == other._attackerId && _secondEntityId == other._secondEntityId && _bypassArmor == other._bypassArmor
        && _attackerPosition.HasSameTilesInOrder(other._attackerPosition);

    public override bool Equals(object? other) => other is DamagePredictionKey key && Equals(key);

    public override int GetHashCode() =>
        unchecked(((((int)_attackerId * 397) ^ (int)_secondEntityId) * 397 ^ _attackerPosition.GetHashCode()) * 397 ^ (_bypassArmor ? 1 : 0));
}

/// <summary>The question about all targets of an ability.</summary>
/// <param name="AttackerTileId">None when all tiles are meant that the attacker can move to.</param>
/// <param name="IgnoreMovementFlag">An attacker that has moved already is asked as if it had not.</param>
public readonly record struct AllPredictionsKey(
    EntityId AttackerId, EntityId AttackerTileId, ActiveAbilityType AbilityType, bool IgnoreMovementFlag = false);
