using System.Diagnostics.CodeAnalysis;
using KalnCore;

namespace KalnBattle.AI;

/// <summary>A possible action of the computer, and its utility.</summary>
public sealed class BucketAction<T>(T content, Fix64 utility)
{
    public T Content { get; } = content;
    public Fix64 Utility { get; private set; } = utility;

    public void AddUtility(Fix64 utility, Fix64? weight = null) => Utility += utility * (weight ?? Fix64.One);
}

/// <summary>
/// Keeps the best action that was added, and the first one among equals. It can hold further buckets by priority. Its own valid action is preferred to all of
/// theirs, and an action of a higher priority to all of lower priorities, whatever their utilities are.
/// </summary>
/// <param name="minUtility">The lowest utility that an action must have to be valid in this bucket.</param>
public sealed class Bucket<T>(Fix64? minUtility = null)
{
    private static readonly Comparer<int> _descending = Comparer<int>.Create((a, b) => b.CompareTo(a));
    private static readonly SortedList<int, Bucket<T>> _none = new(_descending);

    private SortedList<int, Bucket<T>> _buckets = _none;

    /// <param name="action">The first action. It is kept even if its utility is below the minimum.</param>
    public Bucket(BucketAction<T> action, Fix64? minUtility = null) : this(minUtility) => HighestUtilityAction = action;

    public Fix64? MinUtility { get; } = minUtility;

    /// <summary>The best action of this bucket, without those of the buckets inside it.</summary>
    public BucketAction<T>? HighestUtilityAction { get; private set; }

    /// <summary>The buckets inside this one by priority, the highest first.</summary>
    public IReadOnlyDictionary<int, Bucket<T>> Buckets => _buckets;

    public void AddAction(BucketAction<T>? bucketAction)
    {
        if (IsValidAction(bucketAction) && (HighestUtilityAction == null || bucketAction.Utility > HighestUtilityAction.Utility))
            HighestUtilityAction = bucketAction;
    }

    public void AddActionToBucket(int bucketWeight, BucketAction<T> bucketAction)
    {
        if (bucketAction == null) return;
        if (!_buckets.TryGetValue(bucketWeight, out var bucket)) Put(bucketWeight, bucket = new());
        bucket.AddAction(bucketAction);
    }

    /// <summary>A bucket that has the same priority already is merged into the new one.</summary>
    public void AddBucket(int bucketWeight, Bucket<T> bucket)
    {
        if (_buckets.TryGetValue(bucketWeight, out var existing)) bucket.Merge(existing);
        Put(bucketWeight, bucket);
    }

    /// <summary>Takes over the inner buckets of the other bucket without copying them.</summary>
    public void Merge(Bucket<T> otherBucket)
    {
        AddAction(otherBucket.HighestUtilityAction);
        foreach (var (weight, bucket) in otherBucket._buckets)
        {
            if (_buckets.TryGetValue(weight, out var existing)) existing.Merge(bucket);
            else Put(weight, bucket);
        }
    }

    public BucketAction<T>? ChooseAction()
    {
        if (IsValidAction(HighestUtilityAction)) return HighestUtilityAction;
        foreach (var (_, bucket) in _buckets)
            if (bucket.ChooseAction() is { } action) return IsValidAction(action) ? action : null;
        return null;
    }

    private bool IsValidAction([NotNullWhen(true)] BucketAction<T>? action) => action != null && (MinUtility is not { } minimum || action.Utility >= minimum);

    private void Put(int weight, Bucket<T> bucket)
    {
        if (_buckets == _none) _buckets = new(_descending);
        _buckets[weight] = bucket;
    }
}
