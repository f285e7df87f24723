using System.Diagnostics.CodeAnalysis;
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Something that the computer could do, and what it is worth.</summary>
public sealed class BucketAction<T>(T content, Fix64 utility)
{
    public T Content { get; } = content;
    public Fix64 Utility { get; private set; } = utility;

    public void AddUtility(Fix64 utility, Fix64? weight = null) => Utility += utility * (weight ?? Fix64.One);
}

/// <summary>
/// Keeps the best of the actions added to it, the first of equals. Beside its own it has buckets by priority: a valid action of its own
/// comes before all of theirs, and one of a higher priority before all of lower ones, whatever they are worth.
/// </summary>
/// <param name="minUtility">What an action must be worth at least to be valid here.</param>
public sealed class Bucket<T>(Fix64? minUtility = null)
{
    private static readonly Comparer<int> _descending = Comparer<int>.Create((a, b) => b.CompareTo(a));
    private static readonly SortedList<int, Bucket<T>> _none = new(_descending);

    private SortedList<int, Bucket<T>> _buckets = _none;

    /// <param name="action">Kept even if it is not valid here.</param>
    public Bucket(BucketAction<T> action, Fix64? minUtility = null) : this(minUtility) => HighestUtilityAction = action;

    public Fix64? MinUtility { get; } = minUtility;

    /// <summary>The best of this bucket's own actions.</summary>
    public BucketAction<T>? HighestUtilityAction { get; private set; }

    /// <summary>By priority, the highest first.</summary>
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

    /// <summary>The bucket takes in the one that has had the priority so far.</summary>
    public void AddBucket(int bucketWeight, Bucket<T> bucket)
    {
        if (_buckets.TryGetValue(bucketWeight, out var existing)) bucket.Merge(existing);
        Put(bucketWeight, bucket);
    }

    /// <summary>Takes over the other's buckets themselves, not copies.</summary>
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
