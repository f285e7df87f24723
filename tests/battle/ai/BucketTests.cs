/*
 * Shows how a Bucket picks one action out of those added to it. An action must reach the minimum
 * utility; the bucket's own actions are asked before its sub-buckets, and these from the highest
 * priority number down. The tests fill buckets by hand and read the answer from ChooseAction,
 * which is null when nothing is good enough.
 */
using KalnBattle.AI;
using KalnCore;

namespace KalnBattle.Tests;

public class BucketTests
{
    [Fact]
    public void ABucketKeepsTheFirstOfTheBestActionsThatAreGoodEnough()
    {
        var bucket = new Bucket<string>(minUtility: 1);
        bucket.AddAction(new("too poor", Fix64.Half));
        Assert.Null(bucket.ChooseAction());
        foreach (var (name, utility) in new[] { ("just enough", 1), ("best", 7), ("as good", 7), ("worse", 6) })
            bucket.AddAction(new(name, utility));
        Assert.Equal("best", bucket.ChooseAction()!.Content);
    }

    [Fact]
    public void OwnActionsComeBeforePrioritiesAndPrioritiesBeforeWorth()
    {
        var bucket = new Bucket<string>();
        bucket.AddActionToBucket(3, new("low priority", 100));
        bucket.AddActionToBucket(7, new("high priority", 1));
        Assert.Equal("high priority", bucket.ChooseAction()!.Content);
        bucket.AddAction(new("own", 1));
        Assert.Equal("own", bucket.ChooseAction()!.Content);

        // The first answer counts, even if it is not good enough here and a later one would be.
        var demanding = new Bucket<string>(new("initial", 0), minUtility: 50);
        var other = new Bucket<string>();
        other.AddActionToBucket(3, new("low priority", 100));
        demanding.Merge(other);
        Assert.Equal("low priority", demanding.ChooseAction()!.Content);
        demanding.AddActionToBucket(7, new("high priority", 1));
        Assert.Null(demanding.ChooseAction());
    }

    [Fact]
    public void BucketsOfTheSamePriorityBecomeOne()
    {
        Bucket<string> first = new(), second = new(), outer = new();
        first.AddActionToBucket(2, new("first", 5));
        second.AddActionToBucket(2, new("second", 6));
        // Both go under priority 9, and what they hold under priority 2 has to meet as well, so
        // that 6 beats 5. If the second bucket were dropped, the answer would be "first".
        outer.AddBucket(9, first);
        outer.AddBucket(9, second);
        Assert.Equal("second", outer.ChooseAction()!.Content);
        Assert.Single(outer.Buckets);
    }
}
