namespace KalnBattle;

// Keys of the query caches. Positions are equal only if their tiles have the same order, because the first tile is the main one, which changes the answers.

/// <summary>The key for the valid targets of an ability from a position.</summary>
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

/// <summary>The key for the prediction of a normal attack.</summary>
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

/// <summary>The key for all targets of an ability.</summary>
/// <param name="AttackerTileId">The attacker's tile; NO_ENTITY stands for all tiles that it can move to.</param>
/// <param name="IgnoreMovementFlag">Whether an attacker that has already moved is treated as if it had not.</param>
public readonly record struct AllPredictionsKey(
    EntityId AttackerId, EntityId AttackerTileId, ActiveAbilityType AbilityType, bool IgnoreMovementFlag = false);
